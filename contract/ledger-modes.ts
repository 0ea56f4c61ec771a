import type { BillWords } from './bills.ts';
import { first_capital } from './text.ts';

/**
 * What a movement of a wallet was for, by the ledger's mode, as it stands within a sentence. Only people read these:
 * rows and answers keep the codes, which partners and an older portal know.
 */
const MODE_WORDS = {
  ONLINE: 'add money',
  PORTAL: 'wallet transfer',
  PAYOUT: 'payout',

  RECHARGE: 'recharge',
  GIFTCARD: 'gift card',
  MKBILL: 'bill payment',
  ELECTRICITY: 'electricity bill',
  FASTAG: 'FASTag',
  LPGCYLINDER: 'gas bill',
  GAS: 'gas bill',
  POSTPAID: 'postpaid bill',
  LOANPAY: 'loan EMI',
  INSURANCEPAY: 'insurance premium',
  BROADBAND: 'broadband bill',
  CREDITCARD: 'credit card bill',

  NSDLPAN: 'NSDL PAN',
  NSDL: 'NSDL PAN service',
  PANAPP: 'NSDL Offline PAN',
  FINDPAN: 'Find PAN',
  PANCARD: 'PAN 2.0',
  'UTI 2.0': 'PAN 2.0 service',
  UTIAGENT: 'UTI PAN',
  COUPON: 'UTI token',
  UTITOKEN: 'UTI token',
  PSAACTIVE: 'PSA activation',

  UPIATM: 'UPI ATM',
  INSURANCE: 'insurance',
  INSURANCEPOLICY: 'insurance',
  BANKACC: 'bank account opening',
  BANKAGENT: 'bank agent onboarding',
  IDACTIVE: 'ID activation',

  COMMISSION: 'commission',
  REFER: 'referral bonus',
  SHOP: 'shop cashback',
  PROMO: 'promo bonus',
  OFFER: 'offer',
} satisfies BillWords;

/** What we write ourselves. */
export type LedgerMode = keyof typeof MODE_WORDS;

/** Nothing for a mode that only an older portal writes. */
export const mode_words = (mode: string): string | undefined =>
  (MODE_WORDS as Readonly<Record<string, string>>)[mode.trim().toUpperCase()];

/** The same at the beginning of a line. */
export const mode_title = (mode: string): string => first_capital(mode_words(mode) ?? mode.toLowerCase());

/** A row of the ledger; an older portal may leave fields out. */
type Moved = { type?: string; mode?: string | null; remark?: string | null; reference?: string | null };

/** Earned money. Operators, brands and promotion codes stand in its remarks, and any of them may hold the word. */
const EARNINGS = ['COMMISSION', 'PROMO', 'REFER', 'SHOP'];

/** Money that came back. An older portal writes no more of that than the remark. */
export const is_refund = ({ type, mode, remark }: Moved): boolean =>
  type === 'credit' && !EARNINGS.includes((mode ?? '').trim().toUpperCase()) && /refund/i.test(remark ?? '');

/** How a list calls a movement. What the office adds or takes by hand came from no other member. */
export function movement_title(row: Moved): string {
  if (row.reference?.startsWith('ADJ'))
    return row.type === 'debit' ? 'Corrected by office' : 'Loaded by office';
  return `${mode_title(row.mode ?? '')}${is_refund(row) ? ' refund' : ''}`;
}
