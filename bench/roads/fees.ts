// The one-time fees of the services. Each newcomer asks for one, with two taps, so his wallet tells what it cost him.

import { setTimeout as sleep } from 'node:timers/promises';
import { execute, fetch_all, fetch_value } from '../../service/database/sql.ts';
import { temporary_psa_id } from '../../service/uti/psa/provider.ts';
import type { Action } from '../fire/desks.ts';
import { FIRST_BALANCE, type Person } from '../fire/people.ts';
import { at_once } from '../fire/tries.ts';
import { POSITION } from './banking.ts';
import { column, type Order, queue, type Roads } from './road.ts';

const switched_on = (column: string) => `IF(${column} = 'YES', 'success', NULL)`;

/** How each is asked for, and its state in SQL of the account `u`; nothing there means that he does not have it. */
const FEES = [
  ['pan', 'nsdl_activate', switched_on('nsdl_active')],
  ['utipan', 'activate', switched_on('pancard_active')],
  ['insurance', 'activate', switched_on('insurance_active')],
  ['tokens', 'psa_register', "IF(psanew_vle_id <> '', LOWER(psanew_vle_id_status), NULL)"],
  ['bankacc', 'agent_register', '(SELECT status FROM imb_agents WHERE user_id = u.id)'],
  ['upiatm', 'onboard', '(SELECT status FROM p2n_agents WHERE user_id = u.id)'],
] as const;

const DEBITS = "paymentreq WHERE user = u.username AND type = 'debit'";

/** How the office ends the request of a newcomer at two desks, who may ask again in the same moment. */
const BY_OFFICE: Record<string, (newcomer: Person) => Promise<[Action, Action]> | [Action, Action]> = {
  psa_register: ({ id }) => [
    ['psa_reset', { id }],
    ['psa_reset', { id }],
  ],
  async agent_register(newcomer) {
    const id = await fetch_value('SELECT id FROM imb_agents WHERE user_id = ?', [newcomer.id]);
    return [
      ['bank_agent_resolve', { id, decision: 'success', agent_id: `BC${newcomer.id}` }],
      ['bank_agent_resolve', { id, decision: 'failed' }],
    ];
  },
  // An outlet that exists already costs him nothing.
  onboard: ({ id, username }) => [
    ['upiatm_outlet_set', { username, outlet_id: 300_000 + id, kyc_ok: '1' }],
    ['upiatm_outlet_set', { username, outlet_id: 300_000 + id }],
  ],
};

/** The fee may change between two attempts, of which the other one was given back. */
type Buyer = Order & { mobile_no: string; spent: string; fee: string | null; attempts: number };

const BUYERS = `
  SELECT username AS id, mobile_no, COALESCE(${FEES.map(([, , state]) => state)}, 'failed') AS state,
    ${FIRST_BALANCE} - balance AS spent, (SELECT COUNT(*) FROM ${DEBITS}) AS attempts,
    COALESCE((SELECT fee FROM p2n_agents WHERE user_id = u.id), (SELECT amount FROM ${DEBITS} ORDER BY amount = ${FIRST_BALANCE} - u.balance DESC LIMIT 1)) AS fee
  FROM loginusers u WHERE username LIKE 'XN%' HAVING fee IS NOT NULL OR state = 'success'`;

export const fees: Roads = ({ people, ask, confirmed, note_price, at_two_desks, office, outside }) => {
  const next_newcomer = queue(
    people.newcomers.map((person, place) => ({ person, fee: FEES[place % FEES.length]! })),
  );
  return [
    {
      name: "a service's fee",
      weight: 2,
      async drive({ one_in, below, mobile, ending }) {
        const { person, fee } = next_newcomer();
        const [module, action] = fee;
        // Its beginning tells newcomers from customers, and its ending asks for an outcome: often for a late rejection by UTI.
        const outcome = action === 'psa_register' && one_in(2) ? '94' : ending;
        const mobile_no = `7${mobile.slice(1, -2)}${outcome}`;
        await execute('UPDATE loginusers SET mobile_no = ? WHERE id = ?', [mobile_no, person.id]);
        const form = { ...POSITION, terms_agree: 'Y', city: 'Pune' };
        const screen = await confirmed(person, module, action, form);
        note_price(person.username, screen);
        const asking = at_once(2, () => ask(person, module, action, screen));
        const decisions = BY_OFFICE[action];
        const decide = async () => decisions && at_two_desks(await decisions(person));
        // The office may be faster than the company that he waits for.
        await Promise.all([asking, one_in(2) && sleep(below(500)).then(decide)]);
        if (one_in(2)) await decide();
      },
      async audit() {
        const orders = await fetch_all<Buyer>(BUYERS);
        const wrong = orders.filter(({ state, spent, fee }) => spent !== (state === 'failed' ? '0.00' : fee));
        const requests = outside.seen(/onboarding$|add_vle$|customerMinKyc$/);
        const asked = Map.groupBy(
          requests,
          ({ fields }) => fields.mobile ?? fields.vle_mob ?? fields.mobile_number,
        );
        const repeated = orders.filter(
          ({ mobile_no, attempts }) => (asked.get(mobile_no)?.length ?? 0) > attempts,
        );
        const { agents } = outside.book<{ agents: Record<string, { status: string }> }>('panmitra');
        const rejected = orders.filter(
          ({ state, mobile_no }) =>
            state === 'pending' && agents[temporary_psa_id(mobile_no)]?.status === 'REJECTED',
        );
        const lists = [
          (await office('pending_services')).psa,
          (await office('bank_pending')).agents,
          await office('upiatm_pipeline'),
        ];
        return {
          orders,
          listed: column(lists.flat(), 'username'),
          faults: [
            ...wrong.map(
              ({ id, state, spent, fee }) => `${id} (${state}) has paid ${spent} of a fee of ${fee}`,
            ),
            ...rejected.map(({ id }) => `${id} waits to be a PSA agent, and UTI has rejected him`),
            ...repeated.map(({ id }) => `${id} reached his provider more often than he paid`),
          ],
        };
      },
    },
  ];
};
