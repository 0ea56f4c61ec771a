import type { EarlierPayment } from '../../contract/bills.ts';
import { fetch_one } from '../database/sql.ts';

/**
 * What was last paid for this customer's account at a biller, who may take days to subtract it from what he calls due:
 * the next shop, phone or assistant would pay it again. Cards go by four digits only, so the name counts too.
 */
export const paid_lately = (
  operator_id: string,
  number: string,
  customer: string,
): Promise<EarlierPayment | undefined> =>
  fetch_one<EarlierPayment>(
    `SELECT amount, status AS state, time AS at FROM recharges
     WHERE number = ? AND time >= NOW() - INTERVAL 3 DAY AND operator_id = ? AND customername = ?
       AND status IN ('pending', 'success') ORDER BY time DESC, id DESC LIMIT 1`,
    [number, operator_id, customer],
  );
