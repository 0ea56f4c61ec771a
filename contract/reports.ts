// What members and the office read about their earnings and the business. Amounts are rupee texts.

export type IncomeKind = 'own' | 'team' | 'other';

export const INCOME_SERVICES = {
  own_mobile: ['Mobile recharge', 'own'],
  own_dth: ['DTH recharge', 'own'],
  own_bills: ['Bill payments', 'own'],
  own_gift: ['Gift cards', 'own'],
  utiagent: ['UTI E-Wallet PAN', 'team'],
  tokens: ['UTI tokens', 'team'],
  findpan: ['Find PAN', 'team'],
  nsdl: ['NSDL PAN', 'team'],
  utipan: ['PAN 2.0', 'team'],
  panapi: ['NSDL Offline PAN', 'team'],
  bankacc: ['Bank account opening', 'team'],
  bankagent: ['Bank agent onboarding', 'team'],
  insurance: ['Insurance', 'team'],
  psa: ['PSA onboarding', 'team'],
  team_gift: ['Gift cards (team)', 'team'],
  team_recharge: ['Recharge & bills (team)', 'team'],
  team_other: ['Other commission', 'team'],
  offers: ['Offers & cashback', 'other'],
  refer: ['Refer & earn', 'other'],
  shop: ['Shop cashback', 'other'],
  promo: ['Promotion bonus', 'other'],
  activation: ['Activation fees', 'other'],
} as const satisfies Record<string, readonly [label: string, kind: IncomeKind]>;

export type IncomeServiceKey = keyof typeof INCOME_SERVICES;

/** What the ledger's credits bring beside commissions, by their mode. */
export const BONUSES = {
  OFFER: 'offers',
  REFER: 'refer',
  SHOP: 'shop',
  PROMO: 'promo',
  IDACTIVE: 'activation',
} as const satisfies Record<string, IncomeServiceKey>;

export type IncomeService = {
  key: IncomeServiceKey;
  label: string;
  kind: IncomeKind;
  orders: number;
  volume: string;
  income: string;
};

export type Income = Record<`${IncomeKind}_total` | 'from' | 'to' | 'total' | 'extra_charges', string> & {
  services: IncomeService[];
  days: Record<IncomeKind | 'date' | 'total', string>[];
  offers: { date_time: string; mode: keyof typeof BONUSES; amount: string; remark: string | null }[];
  top_users: { username: string; amount: string }[];
};

/** The administrator's own commissions. What was taken back stands among the rows with a minus. */
export type OfficeIncome = {
  total: string;
  /** The entries of the whole period, and how many of them are take-backs. Only the newest are in `rows`. */
  count: number;
  taken_back: number;
  by_service: { service: string; amount: string }[];
  by_day: { date: string; amount: string }[];
  by_user: { user: string; amount: string }[];
  rows: Record<'date_time' | 'from_user' | 'amount' | 'reference' | 'remark', string>[];
};
