import { formatMoney } from '../../kit/format.ts';
import { figureIn } from '../kinds.ts';

// What DTH companies write about a customer, made fit to show.

/** What a company writes when it has nothing to say counts as nothing. */
export function cleanProviderValue(value: unknown): string {
  const text = String(value ?? '').trim();
  return /^(n\/a|na)$/i.test(text) || text === 'null' ? '' : text;
}

function providerMoney(value: unknown): string {
  const text = cleanProviderValue(value);
  const figure = figureIn(text);
  return figure && Number.isFinite(Number(figure)) ? formatMoney(figure) : text;
}

/** What the customer pays each month in whole rupees; 0 when unknown. */
export const monthlyAmount = (value: unknown) => Math.round(Number(figureIn(cleanProviderValue(value)))) || 0;

const DTH_INFO_FIELDS: ReadonlyArray<readonly [key: string, label: string, money?: 'money']> = [
  ['customer_name', 'Customer'],
  ['customer_id', 'Customer ID / VC'],
  ['status', 'Status'],
  ['plan', 'Current plan'],
  ['monthly', 'Monthly recharge', 'money'],
  ['balance', 'Balance', 'money'],
  ['next_recharge_date', 'Next recharge'],
  ['last_recharge_date', 'Last recharge'],
  ['last_recharge_amount', 'Last recharge amount', 'money'],
];

/** The facts that are known, in their order. */
export const knownFacts = (info: Record<string, unknown>) =>
  DTH_INFO_FIELDS.map(([key, label, money]) => {
    const value = money ? providerMoney(info[key]) : cleanProviderValue(info[key]);
    return [label, value] as const;
  }).filter(([, value]) => value !== '');
