/*
 * Contributes one setting, the KYC token, and has no `fill`.
 */
import type { DemoPart } from '../part.ts';

export const kyc_demo: DemoPart = { settings: { kyc_token: 'demo' } };
