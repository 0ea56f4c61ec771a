/** What a customer gets for any service: every field is text, ready to be shown. */
export interface Receipt {
  title: string;
  status: string;
  /** Written as money, without its sign; empty when there is none. */
  amount: string;
  /** "+" for money into the wallet, "−" for money out. */
  sign: string;
  rows: [label: string, value: string][];
  id?: string;
  /** Address of the service's logo. */
  svc: string;
}

export type ReceiptTone = 'ok' | 'bad' | 'wait' | 'plain';

export function receiptTone(status: string): ReceiptTone {
  if (!status) return 'plain';
  if (/^(success|approved|completed|answered|active|yes)/i.test(status)) return 'ok';
  return /^(fail|rejected|inactive|cancel)/i.test(status) ? 'bad' : 'wait';
}

/** "prepaid_mobile" reads "Prepaid Mobile"; a title that somebody wrote with capitals stays as it is. */
export function titleWords(title: string): string {
  if (!/^[a-z0-9_ -]+$/.test(title)) return title;
  return title
    .replace(/_+/g, ' ')
    .replace(/(^|[ -])([a-z])/g, (_, before, letter) => before + letter.toUpperCase());
}

export const statusWord = (status: string) => status.charAt(0).toUpperCase() + status.slice(1).toLowerCase();

// "Paid" alone is what the seller paid for a gift card: beside its value it tells his margin.
// "Opening" and "Closing" are how lists call his wallet's balances.
const PRIVATE =
  /commission|margin|balance|charged|returned|debit|cashback|income|^\s*(paid|opening|closing)\s*$/i;
export const isPrivate = (label: string) => PRIVATE.test(label);

/** The receipt without the seller's own figures: the only form that may leave the shop unasked. */
export const withoutPrivateRows = (receipt: Receipt): Receipt => ({
  ...receipt,
  rows: receipt.rows.filter(([label]) => !isPrivate(label)),
});
