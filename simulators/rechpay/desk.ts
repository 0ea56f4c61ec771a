import type { Company } from '../company.ts';
import { type Answer, json, type Visit } from '../visit.ts';
import type { World } from '../world.ts';

/** What rechpay does for one service. Its calls lie at `/rechpay/api/<name>`, and come with the right token. */
export type Desk = (world: World) => Pick<Company, 'page' | 'controls' | 'guide' | 'panel'> & {
  calls: Record<string, { label: string; answer(visit: Visit): Answer | Promise<Answer> }>;
};

export const says = (status: string | boolean, message: string, results: unknown = null) =>
  json({ status, message, results });
