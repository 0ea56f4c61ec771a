// An agent works on UTI's or the insurer's portal, and rechpay's webhooks move his money. Each comes twice at once.

import { fetch_all, fetch_one } from '../../service/database/sql.ts';
import { IS_POLICY } from '../../service/uti/agents/policies.ts';
import { CHARGE } from '../../service/uti/agents/uti-wallet.ts';
import { HOOK_KEYS } from '../../simulators/rechpay/portal.ts';
import type { Person } from '../fire/people.ts';
import { at_once, insist, Refused } from '../fire/tries.ts';
import type { Order, Roads } from './road.ts';

const UTI_KEYS = { token: HOOK_KEYS.rechpayHookToken, secret: HOOK_KEYS.rechpayHookSecret };

/** A policy is paid out exactly when its commissions stand, and nobody has two. */
const UNEVEN_POLICIES = `
  SELECT p.orderid, COALESCE(p.is_payout, 0) AS paid, COUNT(c.id) AS credits, COUNT(DISTINCT c.user) AS earners
  FROM paymentreq p LEFT JOIN paymentreq c ON c.reference = p.orderid AND c.mode = 'COMMISSION'
  WHERE ${IS_POLICY} GROUP BY p.id HAVING credits <> earners OR (credits > 0) <> paid`;

export const portals: Roads = ({ post, office, told }) => {
  /** Fails unless one of the two was taken. */
  async function hook(agent: Person, event: string, fields: object) {
    // Events that begin with `uti_` carry a token and a secret, the insurer's a token alone.
    const keys = event.startsWith('uti_') ? UTI_KEYS : { token: 'demo' };
    const body = { ...keys, agent_id: `AG${agent.username}`, ...fields };
    // The same webhook is delivered twice at once. One refusal is fine, as a repeat may be turned
    // down; if neither reply has `response_code` 1, the turn ends as refused.
    const replies = await at_once(2, () => insist(() => post(`hooks.php?e=${event}`, body)));
    if (!replies.some(({ response_code }) => response_code === 1)) throw new Refused(replies[0]!.message);
  }

  async function debits(select: string) {
    const orders = await fetch_all<Order>(select);
    // `told` gets an entry only after `hook` has returned, and `hook` throws when both copies were
    // refused. A debit without an entry was therefore made although no copy was accepted.
    const denied = orders.filter(({ id }) => !told.has(id));
    return { orders, faults: denied.map(({ id }) => `${id} was debited, and rechpay heard that it was not`) };
  }

  return [
    {
      name: 'UTI webhooks',
      async drive({ shop, mobile: order_id, pick, one_in }) {
        const results = { PANCardType: pick(['P', 'E']), appName: 'KAVITA SHINDE', applicationNo: order_id };
        await hook(shop, 'uti_debit', { order_id, results });
        // About two debits in three stand. The others go on to be given back.
        const stays = !one_in(3);
        // Until the refunds have finished the order counts as pending, since its debit may be
        // undone at any moment.
        told.set(order_id, stays ? 'success' : 'pending');
        if (stays) return;
        const charge = await fetch_one("SELECT id FROM paymentreq WHERE reference = CONCAT('UTI', ?)", [
          order_id,
        ]);
        // Three ways to return the same money race: 0 is the reversal, 1 the refund and 2 the
        // office. As `hook` sends everything twice, that makes five requests, and the money may go
        // back once only.
        await at_once(3, (which) =>
          which === 2
            ? office('uti_wallet_refund', { id: charge!.id })
            : hook(shop, which ? 'uti_refund' : 'uti_revarsal', { order_id }),
        );
        // Said only when all three are through. The audit likewise reads a refunded charge as
        // failed.
        told.set(order_id, 'failed');
      },
      audit: () =>
        debits(
          `SELECT ${CHARGE.order_id} AS id, IF(${CHARGE.refunded}, 'failed', 'success') AS state
           FROM paymentreq p WHERE ${CHARGE.is}`,
        ),
    },
    {
      name: 'insurance webhooks',
      async drive({ shop, mobile: order_id }) {
        const policy = { order_id, ref_id: `R${order_id}`, results: { name: 'Nitin More' } };
        // The debit must be accepted before the payout is sent, for the payout belongs to the same
        // policy, with the same `order_id` and `ref_id`.
        await hook(shop, 'insurance_debit', { ...policy, amount: 2360 });
        told.set(order_id, 'success');
        await hook(shop, 'insurance_payout', { ...policy, payout_amount: 1000 });
      },
      async audit() {
        // The reference without its first character is the id that the webhook sent, and so the
        // key in `told`. The whole reference serves as the customer, which exposes a policy that
        // was debited twice.
        const { orders, faults } = await debits(
          `SELECT SUBSTRING(p.reference, 2) AS id, p.reference AS customer, p.status AS state
           FROM paymentreq p WHERE ${IS_POLICY}`,
        );
        // Two commissions for one earner give 2 credits against 1 earner, and the policy is
        // listed. So is one marked as paid out with no commission, or one with commissions that is
        // not marked.
        const uneven = await fetch_all(UNEVEN_POLICIES);
        return {
          orders,
          faults: [...faults, ...uneven.map(({ orderid }) => `${orderid} has the wrong commissions`)],
        };
      },
    },
  ];
};
