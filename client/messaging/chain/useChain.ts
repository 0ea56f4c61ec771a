/*
 * Loads the delivery chain for the settings card and the test card.
 */
import type { Chain } from '../../../contract/messages.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

export const useChain = () => useLoad(() => callAdmin<Chain>('sms_chain', { _quiet: true }));
