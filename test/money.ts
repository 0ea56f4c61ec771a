import { paise } from '../contract/money.ts';
import { fetch_all, fetch_value } from '../service/database/sql.ts';

/** What an order moved in each wallet, all in all, in the order in which the wallets were touched. */
export async function moved_by(order_id: string): Promise<Record<string, string>> {
  const rows = await fetch_all<{ user: string; net: string }>(
    `SELECT user, SUM(IF(type = 'credit', amount, -amount)) AS net FROM paymentreq
     WHERE reference IN (?, ?) GROUP BY user ORDER BY MIN(id)`,
    [order_id, `TXN${order_id}`],
  );
  return Object.fromEntries(rows.map(({ user, net }) => [user, net]));
}

export const wallet_of = async ({ id }: { id: number }) =>
  paise(await fetch_value('SELECT balance FROM loginusers WHERE id = ?', [id]));
