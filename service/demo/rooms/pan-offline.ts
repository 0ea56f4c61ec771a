/*
 * Names `panapi` as its service and saves the PAAM simulator's key.
 */
import { PAAM_KEY } from '../../../simulators/paam.ts';
import { save_typed_key } from '../../pan/offline/paam/key.ts';
import type { DemoPart } from '../part.ts';

export const pan_offline_demo: DemoPart = { services: ['panapi'], fill: () => save_typed_key(PAAM_KEY) };
