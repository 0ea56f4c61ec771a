import { PRODUCT } from '../frame/product.ts';

export interface Message {
  name: string;
  mobile: string;
  text: string;
}

/** How a visitor's message reaches us; what is missing is not offered. */
interface Reach {
  wa: string;
  email?: string;
}

export const canSend = ({ name, text }: Message, { wa, email }: Reach) =>
  name.trim().length >= 2 && text.trim().length >= 5 && Boolean(wa || email);

const messageText = ({ name, mobile, text }: Message) =>
  [
    `Hello ${PRODUCT},`,
    `Name: ${name.trim()}`,
    ...(mobile.trim() ? [`Mobile: ${mobile.trim()}`] : []),
    '',
    text.trim(),
  ].join('\n');

/** The chat or the mail program, with the message written and not yet sent. */
export function messageAddress(message: Message, { wa, email }: Reach): string {
  const text = encodeURIComponent(messageText(message));
  if (wa) return `${wa}?text=${text}`;
  return `mailto:${email}?subject=${encodeURIComponent(`Message from ${message.name.trim()}`)}&body=${text}`;
}
