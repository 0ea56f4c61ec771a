/*
 * Names three services, with no settings or `fill`.
 */
import type { DemoPart } from '../part.ts';

export const recharge_demo: DemoPart = { services: ['mobile', 'dth', 'googleplay'] };
