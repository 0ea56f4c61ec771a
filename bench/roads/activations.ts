// A new account pays its fee at Razorpay. Where neither its page nor the webhook tells us, only the job is left.

import { fetch_all } from '../../service/database/sql.ts';
import { outcome, type Payment } from '../../simulators/gateways/till.ts';
import { insist } from '../fire/tries.ts';
import { type Order, queue, type Roads } from './road.ts';

/**
 * An account is active exactly when the owner of its site has the fee and the referrer that site's bonus, if any, each
 * once. While the site is off, the main one takes its place.
 */
const UNEVEN = `
  SELECT a.username, a.status, COUNT(IF(l.mode = 'IDACTIVE', s.id, NULL)) AS fees,
    COUNT(IF(l.mode = 'REFER', 1, NULL)) AS bonuses
  FROM loginusers a LEFT JOIN paymentreq l ON l.bank = a.username AND l.mode IN ('IDACTIVE', 'REFER')
  LEFT JOIN loginusers o ON o.username = l.user
  LEFT JOIN settings s ON s.users = o.id AND (s.id = 1 OR s.weburl = a.web_url)
  WHERE a.username LIKE 'XA%' GROUP BY a.username, a.status
  HAVING fees <> (a.status = 'approved') OR bonuses <> COUNT(IF(l.mode = 'IDACTIVE' AND s.refer_rate > 0, 1, NULL))`;

export const activations: Roads = ({ people, ask, call, control, post, outside }) => {
  const next_applicant = queue(people.applicants);
  return [
    {
      name: 'activation',
      async drive({ one_in }) {
        const applicant = next_applicant();
        const { order_id } = await ask(applicant, 'auth', 'activation_create');
        const { payment_id, signature, webhook } = await control('/pay', { order: order_id, report: '0' });
        await Promise.allSettled([
          one_in(2) && call(applicant, 'auth', 'activation_verify', { order_id, payment_id, signature }),
          one_in(4) ||
            insist(() =>
              post('razorpay_hook.php', webhook.body, { 'x-razorpay-signature': webhook.signature }),
            ),
        ]);
      },
      audit: async () => ({
        orders: await fetch_all<Order>(
          "SELECT username AS id, 'success' AS state FROM loginusers WHERE username LIKE 'XA%' AND status = 'approved'",
        ),
        sales: outside
          .book<Payment[]>('razorpay-payments')
          .filter((payment) => payment.order.startsWith('ACT') && outcome(payment)?.result === 'paid')
          .map(({ notes }) => ({ key: String(notes?.username), state: 'success', times: 1 })),
        money_comes_in: true,
        faults: (await fetch_all(UNEVEN)).map(
          ({ username, status, fees, bonuses }) =>
            `${username} is ${status} with ${fees} fees and ${bonuses} bonuses`,
        ),
      }),
    },
  ];
};
