import { digits_of } from '../../contract/digits.ts';
import { mobile_in } from '../../contract/numbers.ts';

/** The link that dials a number, however it is written. */
export function callLink(number: string): string {
  const mobile = mobile_in(number);
  return `tel:${mobile ? `+91${mobile}` : number.replace(/[^\d+]/g, '')}`;
}

/** A mobile number as strangers read it. Any other, such as 1800 123 4567, stands as it was typed. */
export function phoneText(number: string): string {
  const mobile = mobile_in(number);
  return mobile ? `+91 ${mobile}` : number;
}

/** The web link that opens a chat with the number; empty when there is none. */
export function whatsAppLink(number = ''): string {
  const digits = digits_of(number).replace(/^0+/, '');
  // A toll-free number has no chat.
  if (/^1[89]00/.test(digits)) return '';
  return digits && `https://wa.me/${digits.length === 10 ? '91' : ''}${digits}`;
}
