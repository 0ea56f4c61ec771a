// A partner's program repeats an order until it is answered, and believes every word. What becomes of his recharges,
// applications, searches and tokens at their providers is judged on their own roads.

import { fetch_all } from '../../service/database/sql.ts';
import type { OrderState } from '../../service/money/order-kind.ts';
import { SEARCHES } from '../../service/pan/find/orders.ts';
import { APPLICATIONS } from '../../service/pan/nsdl/orders.ts';
import { RECHARGES } from '../../service/routing/orders.ts';
import { AGENTS } from '../../service/uti/psa/partner-agents.ts';
import { COUPONS } from '../../service/uti/tokens/orders.ts';
import { order_fields } from '../../test/partner.ts';
import { at_once, insist, Refused } from '../fire/tries.ts';
import { column, orders_of, type Roads, sales_of } from './road.ts';

/**
 * One of these is picked for each turn. `psa_create` is not among them, since agents have a road
 * of their own below, with the provider's sales beside it.
 */
const ACTIONS = ['recharge', 'nsdl_new', 'nsdl_correction', 'find_pan', 'coupon_buy'];

/**
 * Both roads share the partner's key, `told` and `refused`. The drives write down what he was told
 * under his own order ids, and the audits translate our ids into his before they compare.
 */
export const partners: Roads = ({ demo, office, post, told, outside }) => {
  const { api_key = '', username } = demo.accounts.find(({ usertype }) => usertype === 'apipartner')!;
  const his = `(SELECT id FROM loginusers WHERE username = '${username}')`;
  const api = (fields: object) =>
    insist(() => post('partner.php', fields, { 'x-api-key': api_key, 'x-forwarded-proto': 'https' }));
  /** Nothing was charged, he was told. */
  const refused: string[] = [];

  // Sends the order, asks for its status, and records what a partner would believe by then. An
  // answer with a `code` is a refusal, and one without it means that the order was taken.
  async function order(action: string, orderid: string, mobile: string) {
    const fields = { action, orderid, ...order_fields(action, mobile) };
    // Both requests carry the same `orderid`, so the second must be recognised as a repeat and not
    // charged again.
    const answers = await at_once(2, () => api(fields));
    const taken = answers.filter(({ code }) => !code);
    // The id is noted before the throw, because the audit must still be able to find an order that
    // was refused and charged all the same.
    if (taken.length === 0) {
      refused.push(orderid);
      throw new Refused(answers[0]!.message);
    }
    const now = await api({ action: 'status', orderid });
    // An order that was taken a moment ago but is unknown to the status call counts as refused
    // too.
    if (now.code === 'NOT_FOUND') refused.push(orderid);
    // The status answer goes last, so its word replaces what the first answers said. If it came
    // with a code, only the first answers count.
    for (const { status, url } of now.code ? taken : [...taken, now]) {
      const state = String(status).toLowerCase() as OrderState;
      // With a link, "Success" says only that the customer may begin.
      if (state !== 'pending' && !url && status) told.set(orderid, state);
    }
  }

  /** Under his own ids. */
  async function orders(...kinds: Array<typeof AGENTS>) {
    // Links our order ids to the partner's. The audit needs it both for renaming and for finding
    // orders that lost their link.
    const ids = await fetch_all<{ order_id: string; partner_order: string }>('SELECT * FROM partner_orders');
    const named = new Map(ids.map(({ order_id, partner_order }) => [order_id, partner_order]));
    // Some kinds store the owner's username and others his numeric id, hence the two conditions.
    // Agents also select `vle_id` as the key, because their provider knows them by that and not by
    // our id.
    const lists = kinds.map((kind) =>
      orders_of(
        kind,
        kind === AGENTS ? 'vle_id AS `key`' : 'NULL',
        kind.owner === 'user' ? `user = '${username}'` : `user_id = ${his}`,
      ),
    );
    const found = (await Promise.all(lists)).flat();
    // Two faults are possible: an order with no partner id, and one that he believes refused
    // although its state is not failed. A refused order that ended as failed is in order.
    const faults = found.flatMap(({ id, state }) => {
      if (!named.has(id)) return [`${id} has lost the partner's id, and a repeat would be charged again`];
      return refused.includes(named.get(id)!) && state !== 'failed' ? [`${id} was refused, and charged`] : [];
    });
    // An order without a link keeps our id, so that it still appears in the audit.
    return { orders: found.map((one) => ({ ...one, id: named.get(one.id) ?? one.id })), faults };
  }

  return [
    {
      name: "partners' orders",
      weight: 2,
      drive: ({ mobile, pick }) => order(pick(ACTIONS), `HIS-${mobile}`, mobile),
      audit: () => orders(RECHARGES, APPLICATIONS, SEARCHES, COUPONS),
    },
    {
      name: "partners' PSA agents",
      drive: ({ mobile }) => order('psa_create', `HIS-${mobile}`, mobile),
      async audit() {
        const { agents } = outside.book<{ agents: Record<string, { status: string }> }>('panmitra');
        // These orders now bear his ids, which is why the office's list below is turned from
        // mobiles into the same `HIS-` form.
        const ours = await orders(AGENTS);
        return {
          ...ours,
          sales: sales_of(
            // The newcomers' mobiles begin with another digit.
            outside.seen(/^panmitra\/.*add_vle$/).filter(({ fields }) => !fields.vle_mob?.startsWith('7')),
            ({ fields: { vle_id = '' } }) => ({
              key: vle_id,
              state: agents[vle_id]?.status === 'APPROVED' ? 'success' : 'failed',
            }),
          ),
          listed: column((await office('pending_services')).psa, 'mobile_no').map(
            (mobile) => `HIS-${mobile}`,
          ),
        };
      },
    },
  ];
};
