// Which picture belongs to an order: chosen from the row's own words, since rows come from many tables.

import { BILL_TYPES } from '../../contract/bills.ts';

export type LogoRow = Record<string, unknown>;

const text = (value: unknown) => (value === null || value === undefined ? '' : String(value));

const OPERATORS: ReadonlyArray<readonly [RegExp, string]> = [
  [/jio/, 'jio'],
  [/\bvi\b|vodafone|idea/, 'vodafone'],
  [/bsnl/, 'bsnl topup'],
  [/dish/, 'dish tv'],
  [/tata\s*(sky|play)/, 'tata sky'],
  [/\bsun\b/, 'sun dth'],
  [/videocon|d2h/, 'videocon dth'],
  [/cesc/, 'cesc - west bengal'],
  [/wbsedcl/, 'wbsedcl - west bengal'],
];

/** The name of an operator's picture under `/operators/`, if we have one. */
export function operatorLogoName(operator: unknown, operatorType?: unknown): string | undefined {
  const name = text(operator).toLowerCase();
  const type = text(operatorType).toUpperCase();
  if (/google\s*play/.test(name) || type === 'GOOGLEPLAY') return 'google play';
  if (name.includes('airtel')) return type === 'DTH' || /dth|digital/.test(name) ? 'airtel dth' : 'airtel';
  return OPERATORS.find(([pattern]) => pattern.test(name))?.[1];
}

export const operatorLogoUrl = (name: string) => `/operators/${encodeURIComponent(name)}.png`;

/** Ledger remarks name a recharge's operator as "Opt:Jio,". */
const operatorInRemark = (remark: unknown) => /Opt:\s*([^,]*)/.exec(text(remark))?.[1]?.trim();

const GATEWAY = /razorpay|payu|phone\s*pe|smart\s*upi|tez|gpay|google\s*pay|paytm|upi|cashfree/;

/** The gateway that a text names first, as the name of its picture; empty when it names none. */
export const gatewayKey = (words: unknown) =>
  (GATEWAY.exec(text(words).toLowerCase())?.[0] ?? '').replace(/\s/g, '');

export type Badge = { label: string; color: string };

const BADGES: ReadonlyArray<readonly [RegExp, string, string]> = [
  [/razorpay/i, 'Rzp', '#2563eb'],
  [/payu/i, 'PayU', '#65a30d'],
  [/phone\s*pe/i, 'Pe', '#6d28d9'],
  [/smart\s*upi/i, 'UPI', '#ea580c'],
  [/tez|gpay|google\s*pay/i, 'G', '#0ea5e9'],
  [/paytm/i, 'Pt', '#0369a1'],
  [/upi/i, 'UPI', '#f97316'],
  [/cashfree/i, 'CF', '#7c3aed'],
];

/** The short word on a colour that stands for a gateway while its picture is missing. */
export function gatewayBadgeOf(words: unknown): Badge | undefined {
  const badge = BADGES.find(([pattern]) => pattern.test(text(words)));
  return badge && { label: badge[1], color: badge[2] };
}

/** The picture under `/operators/` for a wallet movement that is no gateway top-up. */
export function ledgerLogoName(row: LogoRow): string | undefined {
  const mode = text(row.mode).toUpperCase();
  if (mode === 'RECHARGE') return operatorLogoName(operatorInRemark(row.remark));
  if (mode === 'COUPON') return 'uti coupon';
  if (mode.includes('NSDL')) return 'protean';
  if (/FINDPAN|PANCARD|UTI 2/.test(mode)) return 'p pan card';
  if (mode.includes('INSURANCE')) return 'insurance';
  return BILL_TYPES.includes(mode) ? 'biller' : undefined;
}

const UPI_APPS: ReadonlyArray<readonly [RegExp, string]> = [
  [/phonepe/, 'phonepe'],
  [/paytm/, 'paytm'],
  [/gpay|googlepay/, 'gpay'],
  [/upi/, 'bhim'],
];

const SERVICES: ReadonlyArray<readonly [RegExp, string, string]> = [
  [/coupon|tokens/, 'UTI tokens', operatorLogoUrl('uti coupon')],
  [/nsdl|paampan|pan-ap/, 'PAN card', operatorLogoUrl('protean')],
  [/findpan|find-pan/, 'Find PAN', operatorLogoUrl('p pan card')],
  [/pancard|utipan|uti-|uti 2|utiagent/, 'PAN card', operatorLogoUrl('p pan card')],
  [/bank-?acc/, 'Bank account', ''],
  [/insurance/, 'Insurance', operatorLogoUrl('insurance')],
  [/upi[ -]?atm/, 'UPI ATM', '/upiapps/bhim.png'],
  [
    /bills|electricity|fastag|lpgcylinder|postpaid|loanpay|broadband|creditcard|\bgas\b/,
    'Bill payment',
    operatorLogoUrl('biller'),
  ],
];

function serviceOf(row: LogoRow, context: string) {
  const words = [row.mode, row.operator, context].map(text).join(' ').toLowerCase();
  return SERVICES.find(([pattern]) => pattern.test(words));
}

/** What an order bought; `context` says where the row was found. */
export const serviceName = (row: LogoRow, context: string) => serviceOf(row, context)?.[1];

/** The address of the picture on a receipt; `context` says where the row was found when it doesn't say itself. */
export function serviceLogoUrl(row: LogoRow, context = ''): string | undefined {
  if (typeof row.logo === 'string' && row.logo) return row.logo;

  const operator = operatorLogoName(row.operator, row.operator_type);
  if (operator) return operatorLogoUrl(operator);

  const mode = text(row.mode).toUpperCase();
  const gateway =
    gatewayKey(row.gateway) || (mode === 'ONLINE' ? gatewayKey(row.bank) || gatewayKey(row.remark) : '');
  const app = UPI_APPS.find(([pattern]) => pattern.test(gateway));
  if (app) return `/upiapps/${app[1]}.png`;

  const recharged = mode === 'RECHARGE' && operatorLogoName(operatorInRemark(row.remark));
  if (recharged) return operatorLogoUrl(recharged);

  return serviceOf(row, context)?.[2];
}
