import { callApiCached } from '../../frame/api.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { operatorLogoName, operatorLogoUrl } from '../../logos/names.ts';
import type { Operator } from '../answers.ts';
import type { Kind } from '../kinds.ts';

/** The operators on sale. They change rarely: one answer serves for some minutes. */
export function useOperators(type: Kind) {
  const ask = async () => (await callApiCached<Operator[] | null>('recharge', 'operators', { type })) ?? [];
  return useLoad(ask, [], `recharge.operators.${type}`);
}

/** Our own picture where we have one, so that none is asked for in vain. */
export function operatorPicture({ operator_name, operator_type, logo }: Operator) {
  const known = operatorLogoName(operator_name, operator_type);
  return known ? operatorLogoUrl(known) : logo;
}

const THEMES: ReadonlyArray<readonly [name: RegExp, from: string, to: string]> = [
  [/jio/, '#1e3a8a', '#2563eb'],
  [/airtel/, '#b91c1c', '#f43f5e'],
  [/^vi$|vodafone|idea/, '#6d28d9', '#e11d48'],
  [/bsnl|mtnl/, '#166534', '#65a30d'],
  [/./, '#0f766e', '#14b8a6'],
];

/** The two colours that tell the shop at a glance whose plans it sees. */
export function operatorTheme(name = '') {
  const [, from, to] = THEMES.find(([known]) => known.test(name.toLowerCase())) ?? THEMES.at(-1)!;
  return { from, to };
}
