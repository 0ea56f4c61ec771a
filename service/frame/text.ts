export { cut, first_capital } from '../../contract/text.ts';

/** At most so many bytes, and no half characters. */
export const cut_bytes = (text: string, most: number): string =>
  new TextDecoder().decode(Buffer.from(text).subarray(0, most), { stream: true });

/** "AIRTEL dth" reads "Airtel Dth". */
export const capitalised = (text: string): string =>
  text.toLowerCase().replace(/(^|\s)\S/g, (first) => first.toUpperCase());

/** Behind the last ">" there are no tags, and looking for them there could take minutes. */
export function without_markup(text: string): string {
  const end = text.lastIndexOf('>') + 1;
  return (text.slice(0, end).replace(/<[^>]*>/g, '') + text.slice(end)).trim();
}

/** 25000 reads "25,000". */
export const with_commas = (number: number, decimals = 0): string =>
  number.toLocaleString('en-US', { minimumFractionDigits: decimals, maximumFractionDigits: decimals });

const SIGNS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export const escape_html = (text: string): string => text.replace(/[&<>"']/g, (sign) => SIGNS[sign]!);
