import { mplan } from './dth.ts';
import { type Outcome, PLAIN_OUTCOMES } from './outcomes.ts';
import { pin_code_directory } from './pin-codes.ts';
import { planapi } from './plans.ts';
import { pns_chat } from './pns-chat.ts';
import { PROVIDERS } from './provider-languages.ts';
import { push_service } from './push.ts';
import type { RechargeProviders } from './recharge-provider.ts';
import { sms_gateway } from './sms.ts';
import type { Answer, Visit } from './visit.ts';
import type { World } from './world.ts';

/** One outside company, or one thing it can be asked. */
export interface Company {
  name: string;
  label: string;
  /** Where it is reached; an address that ends in "/" stands for everything below it. */
  address: string;
  /** What somebody may choose for its next request; undefined allows everything. */
  outcomes?: readonly Outcome[];
  answer(visit: Visit): Answer;
}

export function open_companies(world: World, providers: RechargeProviders): Company[] {
  const recharge = PROVIDERS.flatMap((name): Company[] => [
    {
      name,
      label: `Provider ${name}`,
      address: `/provider/${name}/recharge`,
      answer: (visit) => providers.recharge(name, visit),
    },
    {
      name: `${name}/status`,
      label: `Provider ${name}, status check`,
      address: `/provider/${name}/status`,
      answer: (visit) => providers.status(name, visit),
    },
    {
      name: `${name}/dispute`,
      label: `Provider ${name}, complaint`,
      address: `/provider/${name}/dispute`,
      outcomes: PLAIN_OUTCOMES,
      answer: (visit) => providers.dispute(name, visit),
    },
  ]);
  const others: Company[] = [
    { name: 'sms', label: 'SMS gateway', address: '/sms/', answer: (visit) => sms_gateway(visit, world) },
    { name: 'pns', label: 'PNS Chat', address: '/pns/', answer: (visit) => pns_chat(visit, world) },
    { name: 'push', label: 'Push service', address: '/push/', answer: (visit) => push_service(visit, world) },
    { name: 'planapi', label: 'PlanAPI', address: '/planapi/', answer: planapi },
    { name: 'mplan', label: 'mplan', address: '/mplan/', answer: mplan },
    { name: 'pincode', label: 'PIN-code directory', address: '/pincode/', answer: pin_code_directory },
  ];
  return [...recharge, ...others.map((company) => ({ ...company, outcomes: PLAIN_OUTCOMES }))];
}

export const find_company = (companies: Company[], path: string) =>
  companies.find(({ address }) => (address.endsWith('/') ? path.startsWith(address) : path === address));
