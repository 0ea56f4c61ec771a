// A new account pays its fee at Razorpay. We have no row of it until it is paid, so no job can finish it.

import { fetch_all } from '../../service/database/sql.ts';
import { outcome, type Payment } from '../../simulators/gateways/till.ts';
import { insist } from '../fire/tries.ts';
import { type Order, queue, type Roads } from './road.ts';

/** An account is active exactly when its site's owner has the fee and the referrer his bonus, if any, each once. */
const UNEVEN = `
  SELECT username, status, COUNT(IF(mode = 'IDACTIVE' AND user = owner, 1, NULL)) AS fees,
    COUNT(IF(mode = 'REFER', 1, NULL)) AS bonuses
  FROM (
    SELECT a.username, a.status, o.username AS owner, s.refer_rate > 0 AS pays_referrers
    FROM loginusers a JOIN settings s ON s.weburl = a.web_url JOIN loginusers o ON o.id = s.users
    WHERE a.username LIKE 'XA%') u
  LEFT JOIN (SELECT user, bank, mode FROM paymentreq WHERE mode IN ('IDACTIVE', 'REFER')) l ON l.bank = u.username
  GROUP BY username, status, pays_referrers
  HAVING fees <> (status = 'approved') OR bonuses <> fees * pays_referrers`;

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
