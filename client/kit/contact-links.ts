import { digits_of } from '../../contract/digits.ts';

/** The link that dials a number, however it is written. */
export const callLink = (number: string) => `tel:${number.replace(/[^\d+]/g, '')}`;

/** The web link that opens a chat with the number; empty when there is none. */
export function whatsAppLink(number = ''): string {
  const digits = digits_of(number).replace(/^0+/, '');
  return digits && `https://wa.me/${digits.length === 10 ? '91' : ''}${digits}`;
}
