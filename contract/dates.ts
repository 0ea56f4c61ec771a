export const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** The first that fits holds. */
const FORMS = [
  /^(?<year>\d{4})[-/](?<month>\d\d?)[-/](?<day>\d\d?)/,
  /^(?<day>\d\d?)[-/ ](?<month>[a-z]{3})[a-z]{0,6}[-/ ,]*(?<year>\d{4})/i,
  /^(?<month>[a-z]{3})[a-z]{0,6} (?<day>\d\d?),? (?<year>\d{4})/i,
  /^(?<day>\d\d?)[-/](?<month>\d\d?)[-/](?<year>\d{4})/,
];

const two_digits = (part: number | string) => String(part).padStart(2, '0');

/** "2026-12-20" from "20/12/2026", "20 Dec 2026" and the like; empty for another text. The calendar may lack the day. */
export function written_day(text: string): string {
  const {
    year,
    month = '',
    day = '',
  } = FORMS.map((form) => form.exec(text.trim())?.groups).find(Boolean) ?? {};
  const named = MONTHS.findIndex((name) => name.toLowerCase() === month.toLowerCase()) + 1;
  return year ? `${year}-${two_digits(named || month)}-${two_digits(day)}` : '';
}
