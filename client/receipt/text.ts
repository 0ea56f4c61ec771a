/*
 * Writes a receipt as a plain message and makes the file name for its picture. The message leaves
 * out the seller's private rows.
 */
import { PRODUCT } from '../frame/product.ts';
import { type Receipt, statusWord, withoutPrivateRows } from './receipt.ts';

/** The receipt as a message. */
export function receiptText(receipt: Receipt): string {
  const { title, amount, sign, status, rows } = withoutPrivateRows(receipt);
  return [
    `${PRODUCT} · ${title}`,
    ...(amount ? [`Amount: ${sign}${amount}`] : []),
    ...(status ? [`Status: ${statusWord(status)}`] : []),
    ...rows.map(([label, value]) => `${label}: ${value}`),
    '',
    `Sent from ${PRODUCT}`,
  ].join('\n');
}

/**
 * "TXN 12/34" with a minus sign ends in "TXN_12_34-debit.png"; without a sign no direction is
 * added.
 */
export function receiptFileName({ id = '', sign }: Receipt, now = new Date()): string {
  const name = id
    .replace(/[^A-Za-z0-9-]+/g, '_')
    .replace(/^_+|_+$/g, '')
    .slice(0, 60);
  // An id that is empty or has only symbols leaves no name, so the moment stands in.
  if (!name) return `${PRODUCT}-receipt-${digits(now)}.png`;
  const direction = sign === '+' ? '-credit' : sign ? '-debit' : '';
  return `${PRODUCT}-${name}${direction}.png`;
}

const digits = (at: Date) =>
  [at.getFullYear(), at.getMonth() + 1, at.getDate(), at.getHours(), at.getMinutes(), at.getSeconds()]
    .map((part) => String(part).padStart(2, '0'))
    .join('');
