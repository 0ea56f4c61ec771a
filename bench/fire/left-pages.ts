// Most payment pages are opened and left. Whoever pays must not wait behind them.

import { execute } from '../../service/database/sql.ts';
import type { Payment } from '../../simulators/gateways/till.ts';
import type { Outside } from './outside.ts';
import type { Person } from './people.ts';

const AT_EACH = 400;

/** Some gateways, by the names of their books, with their labels. */
const GATEWAYS = { smartupi: 'SmartUPI', phonepe: 'PhonePE' };

export async function leave_payment_pages(outside: Outside, { username }: Person): Promise<void> {
  for (const [gateway, label] of Object.entries(GATEWAYS)) {
    await execute(
      `INSERT INTO paymentreq (user, bank, mode, type, status, amount, date_time, orderid, reference, ours)
       SELECT ?, ?, 'ONLINE', 'credit', 'process', 500, NOW() - INTERVAL seq MINUTE, CONCAT('LEFT', ?, seq), '', 1
       FROM seq_1_to_${AT_EACH}`,
      [username, label, label],
    );
    const payments = Array.from({ length: AT_EACH }, (_, at): Payment => {
      const order = `LEFT${label}${at + 1}`;
      return { order, id: order, paise: 50_000, back: '', attempts: [], at: new Date().toISOString() };
    });
    outside.book<Payment[]>(`${gateway}-payments`).push(...payments);
  }
}
