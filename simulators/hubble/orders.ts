// Hubble's order book and the wallet that pays for it.

import { randomBytes, randomInt } from 'node:crypto';
import type { Outcome } from '../outcomes.ts';
import { type Answer, json } from '../visit.ts';
import { type Product, SANDBOX } from './brands.ts';

type Line = { denomination: number; quantity: number };

export type Order = {
  /**
   * Made here, while referenceId comes from the caller. An order can be looked up by either.
   */
  id: string;
  referenceId: string;
  title: string;
  /**
   * The sum taken from the wallet, and what finish() gives back when the order fails.
   */
  amount: number;
  lines: Line[];
  status: string;
  /** What it becomes when somebody asks. */
  ends?: 'SUCCESS' | 'FAILED';
  /**
   * Empty until the order succeeds, and emptied again if it then fails.
   */
  vouchers: Array<{
    cardType: string;
    cardNumber: string;
    cardPin: string;
    validTill: string;
    amount: number;
  }>;
  at: string;
  /** How often its reference arrived. */
  calls: number;
};

export type Book = { orders: Order[]; wallet: number };

/**
 * Mind the order: first the HTTP status, then the code that goes into the body as id.
 */
export const error = (status: number, id: string, message: string) => json({ id, message }, status);

/** No number reaches Hubble, so the last two digits of the amount choose. */
export const ENDINGS = {
  91: ['refused', 'is refused with HTTP 400'],
  92: ['lost', 'gets HTTP 500 and is never received'],
  93: ['pending', 'is processing, then succeeds'],
  94: ['pending-failed', 'is processing, then fails'],
  95: ['silent', 'gets no answer, but the cards exist'],
  96: ['rubbish', 'gets an unreadable answer, but the cards exist'],
  97: ['late', 'succeeds after three seconds'],
  98: ['card-missing', 'succeeds without its first card, which comes when asked'],
  99: ['for-ever', 'is processing for ever'],
} as const;

type Fate = Outcome | (typeof ENDINGS)[keyof typeof ENDINGS][0];

/**
 * The two staging products come first, so the amount does not matter for them. Otherwise 1093
 * leaves 93 and is pending, while 500 leaves 0, has no entry and succeeds.
 */
function fate_of(product: string, amount: number): Fate {
  if (product === SANDBOX.Flipkart) return 'pending';
  if (product === SANDBOX.Myntra) return 'pending-failed';
  return ENDINGS[(amount % 100) as keyof typeof ENDINGS]?.[0] ?? 'success';
}

/**
 * The upper bound of randomInt is exclusive, so the digits run from 1 to 9 and a number never
 * starts with a zero.
 */
const digits = (count: number) => Array.from({ length: count }, () => randomInt(1, 10)).join('');

/**
 * Settles an order in the book it was charged to. It does not look at the present status, so
 * callers must make sure that the order is still open or really changes. Clearing ends keeps later
 * look-ups and timers from settling it again.
 */
export function finish(book: Book, order: Order, status: string): void {
  order.status = status;
  order.ends = undefined;
  if (status !== 'SUCCESS') {
    book.wallet += order.amount;
    order.vouchers = [];
    return;
  }
  // The first ten characters of the ISO text are the date in UTC, 365 days from now.
  const validTill = new Date(Date.now() + 365 * 86_400_000).toISOString().slice(0, 10);
  // One voucher per card, not per line: two of 500 and one of 1000 give three vouchers with 500,
  // 500 and 1000.
  order.vouchers = order.lines.flatMap(({ denomination: amount, quantity }) =>
    Array.from({ length: quantity }, () => ({
      cardType: 'CARD_AND_PIN',
      cardNumber: digits(16),
      cardPin: digits(10),
      validTill,
      amount,
    })),
  );
}

/**
 * What the outside sees, in answers and webhooks alike. The planned ending and the count of calls
 * stay inside.
 */
export const record_of = ({ id, referenceId, status, amount, vouchers }: Order) => ({
  id,
  referenceId,
  status,
  amount,
  vouchers,
  failureReason: status === 'FAILED' ? 'The brand did not issue the card' : null,
});

/**
 * Everything is optional because it is read from a request body; fault() decides what must be
 * there.
 */
export type Asked = {
  productId?: string;
  referenceId?: string;
  amount?: number;
  denominationDetails?: Line[];
  customerDetails?: Record<string, string>;
};

/**
 * Returns an empty text when the order is in order, otherwise the message to send, so callers can
 * test the result as true or false.
 */
function fault(
  { referenceId, amount, denominationDetails: lines = [], customerDetails = {} }: Asked,
  product: Product,
) {
  const { denominations, minVoucherAmount, maxVoucherAmount, maxVouchersPerOrder } =
    product.amountRestrictions;
  // With fixed amounts includes() decides, and its false stands because ?? passes on only null and
  // undefined. With null denominations the bounds decide, both ends included.
  const is_sold = ({ denomination }: Line) =>
    denominations?.includes(denomination) ??
    (denomination >= minVoucherAmount && denomination <= maxVoucherAmount);
  const { name = '', phoneNumber = '', email = '' } = customerDetails;
  if (!referenceId || !/^[a-z ]+,\d{10},\S+@\S+$/i.test([name, phoneNumber, email].join()))
    return 'referenceId and customerDetails are required';
  if (lines.length === 0 || !lines.every(is_sold)) return 'This denomination is not available';
  // Counts cards over all lines: with a limit of 5, lines of 3 and 3 are too many.
  if (lines.reduce((sum, { quantity }) => sum + quantity, 0) > maxVouchersPerOrder)
    return 'Too many vouchers';
  // Two of 500 and one of 1000 need an amount of exactly 2000. A missing amount equals no sum and
  // is turned down.
  return lines.reduce((sum, line) => sum + line.denomination * line.quantity, 0) === amount
    ? ''
    : 'amount is not the sum of the denominations';
}

export function take_order(book: Book, products: Product[], asked: Asked, choice?: Outcome): Answer {
  const { productId, referenceId = '', amount = 0, denominationDetails: lines = [] } = asked;
  // Comes before the other checks, so a repeat is counted even if the product has since been
  // withdrawn. Orders turned down below never enter the book, and their reference can be used
  // again.
  const known = book.orders.find((order) => order.referenceId === referenceId);
  if (known) {
    known.calls += 1;
    return error(409, 'E209', 'An order with this referenceId exists');
  }
  const product = products.find(({ id, status }) => id === productId && status === 'ACTIVE');
  if (!product) return error(400, 'E201', 'This product is not available');
  if (fault(asked, product)) return error(400, 'E202', fault(asked, product));
  const fate = choice ?? fate_of(product.id, amount);
  if (fate === 'refused') return error(400, 'E210', 'The brand refused this order');
  if (fate === 'lost') return error(500, 'E500', 'Internal server error');
  // Checked after the chosen refusals and before anything is stored, so the wallet cannot fall
  // below zero here.
  if (book.wallet < amount) return error(400, 'E300', 'Insufficient wallet balance');

  const id = `01${randomBytes(12).toString('hex').toUpperCase()}`;
  const at = new Date().toISOString();
  const order: Order = {
    id,
    referenceId,
    title: product.title,
    amount,
    lines,
    status: 'PROCESSING',
    vouchers: [],
    at,
    calls: 1,
  };
  // Charged at once, also while the order is pending. An order of 594 takes 594 now and gives it
  // back when finish() sets FAILED.
  book.wallet -= amount;
  book.orders.push(order);
  // Keeps the newest 2000. A dropped order can no longer be looked up, and its reference counts as
  // new.
  if (book.orders.length > 2000) book.orders.shift();
  // Pending orders stay PROCESSING with a planned ending, and "for-ever" gets none. The remaining
  // fates, "silent" and "rubbish" among them, have their cards before the answer leaves.
  if (fate === 'pending' || fate === 'pending-failed') order.ends = fate === 'pending' ? 'SUCCESS' : 'FAILED';
  else if (fate !== 'for-ever') finish(book, order, 'SUCCESS');
  // Only this answer lacks the first card; the book keeps it, so a look-up returns the full list.
  // An order for one card answers with an empty list.
  if (fate === 'card-missing') return json({ ...record_of(order), vouchers: order.vouchers.slice(1) });
  return { ...json(record_of(order)), manner: fate === 'for-ever' ? undefined : fate };
}
