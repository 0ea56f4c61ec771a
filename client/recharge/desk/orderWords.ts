/*
 * Turns the stored values of an order into words for the desk: its time, operator, number, dispute
 * and what a decision would do. These are pure functions without shared state; the current day is
 * a parameter of orderTime, so a caller can fix it.
 */
import type { DeskOrder } from '../../../contract/order-desk.ts';
import { todayIso } from '../../kit/dates.ts';
import { formatMoney } from '../../kit/format.ts';

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** "05-Jan-2026 03:04:05 PM" as "05 Jan, 15:04:05"; without the day when it is today's. */
export function orderTime(dateTime: string, today = todayIso()): string {
  const parts = /^(\d\d)-(\w{3})-(\d{4}) (\d\d)(:\d\d:\d\d) ([AP]M)$/.exec(dateTime);
  // A time in another form is shown as it came rather than lost.
  if (!parts) return dateTime;
  const [, day, month, year, hour, rest, half] = parts;
  // The remainder makes 12 AM to 00 and 12 PM to 12, while 03 PM becomes 3 + 12 = 15.
  const clock = `${String((Number(hour) % 12) + (half === 'PM' ? 12 : 0)).padStart(2, '0')}${rest}`;
  // An unknown month gives "00", which matches no day, so the date is then written out.
  if (`${year}-${String(MONTHS.indexOf(month!) + 1).padStart(2, '0')}-${day}` === today) return clock;
  return `${day} ${month}${today.startsWith(year!) ? '' : ` ${year}`}, ${clock}`;
}

/** Plans spell "Airtel_DTH". */
export const operatorName = ({ operator }: Pick<DeskOrder, 'operator'>) => operator.replaceAll('_', ' ');

/** In groups that can be read out: "98300 10096". */
export const groupedNumber = (number: string) => number.replace(/^(\d{5})(\d{5})$/, '$1 $2');

export const DISPUTES: Record<string, string> = {
  Yes: 'Dispute',
  Success: 'Dispute accepted',
  Rejected: 'Dispute rejected',
};

/** What the two final states would do to whose money. */
export function decisionEffects({ status, debit_amt, owner_name, username }: DeskOrder): string {
  const [amount, owner] = [formatMoney(debit_amt), owner_name || username];
  if (status === 'failed') return `Make success charges ${owner} ${amount} again and pays the commissions.`;
  return status === 'success'
    ? `Make failed gives ${amount} back to ${owner} and takes the commissions back.`
    : `Make failed gives ${amount} back to ${owner}. No commission was paid yet.`;
}
