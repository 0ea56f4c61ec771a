// Money that no provider touches: transfers down the chain, and payouts that the office decides.

import { fetch_all, fetch_value } from '../../service/database/sql.ts';
import { at_once } from '../fire/tries.ts';
import { column, type Order, type Roads } from './road.ts';

export const wallets: Roads = ({ people, ask, confirmed, note_price, office, told }) => {
  // The payout's drive() adds to this list and its audit() hands it out as faults, so it has to
  // outlive the single turn, and the audit has to come after the turns.
  const decided_twice: string[] = [];
  return [
    {
      name: 'transfer',
      async drive({ shop, below }) {
        // createby is compared with usernames, not ids. A shop whose creator is not among
        // people.leaders would have nobody to send the transfer.
        const above = await fetch_value('SELECT createby FROM loginusers WHERE id = ?', [shop.id]);
        const leader = people.leaders.find(({ username }) => username === above)!;
        const { reference } = await ask(leader, 'team', 'transfer', {
          user_id: shop.id,
          amount: 1 + below(900),
        });
        told.set(reference, 'success');
      },
      audit: async () => ({
        orders: await fetch_all<Order>(
          `SELECT reference AS id, status AS state FROM paymentreq
           WHERE mode = 'PORTAL' AND type = 'debit' AND user LIKE 'XD%'`,
        ),
      }),
    },
    {
      name: 'payout',
      async drive({ shop, below, one_in, shuffled }) {
        const screen = await confirmed(shop, 'wallet', 'payout_request', { amount: 1000 + below(9000) });
        const { reference } = await ask(shop, 'wallet', 'payout_request', screen);
        note_price(reference, screen);
        // Pending is set before the office is asked, as the decisions below overwrite it; for the
        // turns that stop at the next line it stays the last word.
        told.set(reference, 'pending');
        if (one_in(8)) return;
        const waiting: Array<{ id: number; reference: string }> = await office('payout_list');
        const id = waiting.find((payout) => payout.reference === reference)?.id;
        // Two desks decide at once, and against each other.
        const decisions = shuffled(['approve', 'reject']);
        const taken = await at_once(2, async (desk) => {
          await office('payout_decide', { id, decision: decisions[desk], utr: `UTR${reference}` });
          // Reached only if office() did not throw, so a desk whose call fails leaves the other's
          // news standing.
          told.set(reference, decisions[desk] === 'approve' ? 'success' : 'failed');
        });
        if (taken.length > 1) decided_twice.push(`${reference} was both paid and rejected`);
      },
      // The table says 'process' where drive() told 'pending'; the query brings both to the same
      // word.
      audit: async () => ({
        orders: await fetch_all<Order>(
          `SELECT orderid AS id, IF(status = 'process', 'pending', status) AS state FROM paymentreq
           WHERE mode = 'PAYOUT' AND type = 'debit'`,
        ),
        listed: column(await office('payout_list', { limit: 1000 }), 'orderid'),
        faults: decided_twice,
      }),
    },
  ];
};
