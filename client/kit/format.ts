import { todayIso } from './dates.ts';

const RUPEES = new Intl.NumberFormat('en-IN', {
  style: 'currency',
  currency: 'INR',
  maximumFractionDigits: 2,
});
const FIGURES = new Intl.NumberFormat('en-IN', { minimumFractionDigits: 2, maximumFractionDigits: 2 });
export const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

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

/** "2026-01-05 15:04:05" reads "05 Jan 2026, 15:04"; anything else stays as it is. */
export function dateText(value: unknown): string {
  const text = String(value ?? '');
  const [, year, month, day, time] = /^(\d{4})-(\d\d)-(\d\d)(?:[ T]?(\d\d:\d\d))?/.exec(text) ?? [];
  const name = MONTHS[Number(month) - 1];
  return name ? `${day} ${name} ${year}${time ? `, ${time}` : ''}` : text;
}

/**
 * For lists that are read by the minute: "15:04:05" of today, "05 Jan, 15:04:05" of another day.
 * Reads "2026-01-05 15:04:05" and "05-Jan-2026 03:04:05 PM".
 */
export function momentText(value: unknown, today = todayIso()): string {
  const text = String(value ?? '');
  const [, written = '', hour = '', rest = '', half] =
    /^(\S+) (\d\d)(:\d\d:\d\d)(?: ([AP]M))?$/.exec(text) ?? [];
  const [year = '', month = '', day] = /^\d{4}-/.test(written) ? written.split('-') : isoParts(written);
  const name = MONTHS[Number(month) - 1];
  if (!name) return text;
  const clock = half ? String((Number(hour) % 12) + (half === 'PM' ? 12 : 0)).padStart(2, '0') : hour;
  if (`${year}-${month}-${day}` === today) return clock + rest;
  return `${day} ${name}${today.startsWith(year) ? '' : ` ${year}`}, ${clock}${rest}`;
}

/** Of "05-Jan-2026". */
function isoParts(date: string): string[] {
  const [day = '', name = '', year = ''] = date.split('-');
  return [year, String(MONTHS.indexOf(name) + 1).padStart(2, '0'), day];
}
