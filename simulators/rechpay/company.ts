/*
 * Puts several desks behind one company and one token. Each desk is opened once with the world,
 * and its calls, pages, controls, guide and panel are merged with those of the others. A call is
 * found by its name after `api/`, whichever desk it belongs to.
 */
import type { Simulator } from '../company.ts';
import { ORDER_OUTCOMES } from '../outcomes.ts';
import { type Desk, says } from './desk.ts';
import { find_pan } from './find-pan.ts';
import { nsdl } from './nsdl.ts';
import { pan2 } from './pan2.ts';
import { portals } from './portal.ts';

// biome-ignore format: one desk a line
const DESKS: Desk[] = [
  find_pan,
  nsdl,
  pan2,
  portals,
];

/** One account and one token for many services. */
export const rechpay: Simulator = (world) => {
  const desks = DESKS.map((open) => open(world));
  const calls = desks.flatMap((desk) => Object.entries(desk.calls));
  return {
    name: 'rechpay',
    label: 'rechpay',
    serves: 'Find PAN, PAN 2.0, UTI agents, insurance',
    addresses: { insurance_pos: '/rechpay/pos' },
    outcomes: ORDER_OUTCOMES,
    calls: Object.fromEntries(calls.map(([name, { label }]) => [name, label])),
    answer(visit) {
      // Desks rely on this check and don't look at the token themselves.
      if (visit.fields.token !== 'demo') return says('Failed', 'Invalid token');
      // `api/panfind` finds the entry `panfind`; the empty list leaves `call` undefined when none
      // fits.
      const [, call] = calls.find(([name]) => visit.path === `api/${name}`) ?? [];
      return call?.answer(visit) ?? { ...says('Failed', 'No such call'), status: 404 };
    },
    async page(visit) {
      // Desks are asked in the order of `DESKS`, and the first page wins.
      for (const desk of desks) {
        const shown = await desk.page?.(visit);
        if (shown) return shown;
      }
      return undefined;
    },
    controls: Object.assign({}, ...desks.map((desk) => desk.controls)),
    guide: desks.flatMap((desk) => desk.guide ?? []),
    panel: (about) => desks.map((desk) => desk.panel?.(about) ?? '').join(''),
  };
};
