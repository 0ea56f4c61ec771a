import { MONTHS } from '../../contract/dates.ts';

const RUPEES = new Intl.NumberFormat('en-IN', {
  style: 'currency',
  currency: 'INR',
  maximumFractionDigits: 2,
});
const FIGURES = new Intl.NumberFormat('en-IN', { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/** "₹25,00,075.50"; what is no number reads "₹0". */
export function formatMoney(value: unknown): string {
  const amount = value === null ? Number.NaN : Number(value);
  return Number.isFinite(amount) ? RUPEES.format(amount || 0) : '₹0';
}

/** "25,00,075.50", for columns whose header says that they hold rupees. */
export function formatFigure(value: unknown): string {
  const amount = Number(value ?? Number.NaN);
  return Number.isFinite(amount) ? FIGURES.format(amount || 0) : '';
}

const COUNTS = new Intl.NumberFormat('en-IN');

/** "25,00,075" */
export const formatCount = (count: unknown) => COUNTS.format(Number(count) || 0);

/** "1 sale", "1,200 sales" */
export const counted = (count: number, one: string, many = `${one}s`) =>
  `${formatCount(count)} ${count === 1 ? one : many}`;

/** "₹1,000", for amounts that have no paise as a rule. */
export const wholeRupees = (amount: number) => `₹${amount.toLocaleString('en-IN')}`;

/** "Wallet balance ₹35,652.80." where the service wrote "₹35652.80", as other clients know it. */
export const groupedMoney = (text: string) =>
  text.replace(/₹(\d{4,})/g, (_, rupees) => wholeRupees(Number(rupees)));

const ISO = /^(?<year>\d{4})-(?<month>\d\d)-(?<day>\d\d)(?:[ T]?(?<hour>\d\d)(?<minute>:\d\d))?/;
const SPELLED = /^(?<day>\d\d)-(?<month>\w{3})-(?<year>\d{4})(?: (?<hour>\d\d)(?<minute>:\d\d))?/;

/**
 * The one way to write a time. "2026-01-05 15:04:05" and "05-Jan-2026 03:04:05 PM" read "05 Jan 2026, 15:04";
 * anything else stays as it is.
 */
export function dateText(value: unknown): string {
  const text = String(value ?? '');
  const { year, month, day, hour, minute } = (ISO.exec(text) ?? SPELLED.exec(text))?.groups ?? {};
  const name = MONTHS.find((short, at) => short === month || at + 1 === Number(month));
  if (!name) return text;
  if (!hour) return `${day} ${name} ${year}`;
  const hours = / [AP]M$/.test(text) ? (Number(hour) % 12) + (text.endsWith('PM') ? 12 : 0) : hour;
  return `${day} ${name} ${year}, ${String(hours).padStart(2, '0')}${minute}`;
}
