/*
 * Turns a receipt and a header into a flat list of print lines that knows nothing of paper or
 * printer. The ESC/POS text and the browser page both draw from this list, so a change in order or
 * wording here reaches both. Missing details are empty strings or lists and drop their lines, and
 * in some cases the rule or heading around them.
 */
import { PRODUCT } from '../../frame/product.ts';
import { type Receipt, statusWord, titleWords } from '../receipt.ts';

/** Whose receipt it is: the site above, the shop below. */
export interface PrintHeader {
  company: string;
  phones: string[];
  email: string;
  website: string;
  timings: string;
  shop: string;
  owner: string;
  shopMobile: string;
}

/**
 * A wish, not a fixed measure: the ESC/POS writer steps `xl` and `big` down when the text is too
 * long for the columns.
 */
export type TextSize = 'none' | 'tall' | 'big' | 'xl';

/**
 * Both writers switch on `kind`, so a new kind needs a case in each of them.
 */
export type PrintLine =
  | { kind: 'text'; text: string; bold: boolean; size: TextSize }
  | { kind: 'rule'; heavy: boolean }
  | { kind: 'bar'; text: string }
  | { kind: 'pair'; label: string; value: string };

const NO_HEADER: PrintHeader = {
  company: PRODUCT,
  phones: [],
  email: '',
  website: '',
  timings: '',
  shop: '',
  owner: '',
  shopMobile: '',
};

/**
 * Lower-cased here because `isCustomerLabel` compares lower-cased, trimmed labels; an entry added
 * in any capitals will match.
 */
const CUSTOMER_LABELS = new Set(
  [
    ['Customer', 'Customer ID', 'Customer Name', 'Customer Mobile', 'Customer Number'],
    ['Consumer', 'Consumer ID', 'Consumer Name', 'Consumer Number', 'Consumer No', 'Consumer No.'],
    ['Subscriber', 'Subscriber ID', 'Number', 'Mobile', 'Mobile No', 'Mobile No.', 'Mobile Number'],
    ['Name', 'Account', 'Account No', 'Account No.', 'Account Number'],
  ].flatMap((labels) => labels.map((label) => label.toLowerCase())),
);
const isCustomerLabel = (label: string) => CUSTOMER_LABELS.has(label.trim().toLowerCase());

const text = (line: string, bold = false, size: TextSize = 'none'): PrintLine => ({
  kind: 'text',
  text: line,
  bold,
  size,
});
const pair = ([label, value]: readonly [string, string]): PrintLine => ({ kind: 'pair', label, value });
const LIGHT: PrintLine = { kind: 'rule', heavy: false };
const HEAVY: PrintLine = { kind: 'rule', heavy: true };

/** A headed block of pairs with a rule below; nothing at all when there are no pairs. */
const block = (heading: string, pairs: [string, string][]): PrintLine[] =>
  pairs.length ? [text(heading, true), ...pairs.map(pair), LIGHT] : [];

/** The printed receipt line by line, whatever prints it. It prints every row it is given. */
export function receiptPrintLayout(receipt: Receipt, header = NO_HEADER, now = new Date()): PrintLine[] {
  // The default header applies only when the argument is left out or undefined; a null would fail
  // here.
  const { phones, email, website, timings, shop, owner, shopMobile } = header;
  const contact = [
    ...(phones.length ? [text(`Phone: ${phones.join(', ')}`, true)] : []),
    ...(email ? [text(`Email: ${email}`)] : []),
    ...(website ? [text(`Web: ${website}`)] : []),
  ];
  // Rows with an empty value are filtered out below. The owner is emptied when it equals the shop
  // apart from capitals, so `CORNER SHOP` is not printed under `Corner Shop`.
  const shopkeeper: [string, string][] = [
    ['Shop', shop],
    ['Name', owner.toLowerCase() === shop.toLowerCase() ? '' : owner],
    ['Mobile', shopMobile],
  ];
  // The two row filters are exact opposites, so each row lands in one block only and keeps its
  // order there. The sign is put straight before the amount, and an empty amount drops that line,
  // sign included.
  return [
    text(header.company || PRODUCT, true, 'xl'),
    HEAVY,
    ...contact,
    ...(contact.length ? [HEAVY] : []),
    { kind: 'bar', text: 'PAYMENT RECEIPT' },
    ...block(
      'SHOPKEEPER DETAILS',
      shopkeeper.filter(([, value]) => value),
    ),
    ...block(
      'CUSTOMER DETAILS',
      receipt.rows.filter(([label]) => isCustomerLabel(label)),
    ),
    text('TRANSACTION DETAILS', true),
    text(titleWords(receipt.title), true, 'tall'),
    ...(receipt.amount ? [text(receipt.sign + receipt.amount, true, 'big')] : []),
    ...(receipt.status ? [text(`** ${statusWord(receipt.status).toUpperCase()} **`, true)] : []),
    HEAVY,
    ...receipt.rows.filter(([label]) => !isCustomerLabel(label)).map(pair),
    LIGHT,
    pair(['Printed on', printedOn(now)]),
    HEAVY,
    text('Thank you! Visit again', true),
    ...(phones[0] ? [text(`Help line: ${phones[0]}`)] : []),
    ...(timings ? [text(timings)] : []),
    text('Please keep this receipt safe.'),
    text('Computer generated receipt'),
  ];
}

/**
 * The spaces must be made plain because `canWrite` checks this line too: a narrow no-break space
 * here would make an otherwise ASCII receipt count as unprintable in text. The time is in the
 * device's own time zone.
 */
const printedOn = (now: Date) =>
  plainSpaces(
    now.toLocaleString('en-IN', {
      day: '2-digit',
      month: 'short',
      year: 'numeric',
      hour: '2-digit',
      minute: '2-digit',
      hour12: true,
    }),
  );

// Some browsers put a narrow no-break space before "am", which a printer has no letter for.
const plainSpaces = (value: string) => value.replace(/\s/g, ' ');

/** What "Test print" sends. */
export const testReceipt = (now = new Date()): Receipt => ({
  title: 'Printer test',
  status: 'success',
  amount: '',
  sign: '',
  rows: [
    ['Printer', 'OK'],
    ['Paper', 'if you read this'],
    ['Time', plainSpaces(now.toLocaleString('en-IN'))],
  ],
  svc: '',
});
