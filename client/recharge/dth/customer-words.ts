import { formatMoney } from '../../kit/format.ts';
import { formatDocDate } from '../../kit/loose-date.ts';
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

/** Companies write "03-04-2027", which can be read as two days. */
function providerDate(value: unknown): string {
  const text = cleanProviderValue(value);
  return (/^\d+[-/]/.test(text) && formatDocDate(text)) || text;
}

/** What the customer pays each month in whole rupees; 0 when unknown. */
export const monthlyAmount = (value: unknown) => Math.round(Number(figureIn(cleanProviderValue(value)))) || 0;

const DTH_INFO_FIELDS: ReadonlyArray<readonly [key: string, label: string, words?: typeof providerMoney]> = [
  ['customer_name', 'Customer'],
  ['customer_id', 'Customer ID / VC'],
  ['status', 'Status'],
  ['plan', 'Current plan'],
  ['monthly', 'Monthly recharge', providerMoney],
  ['balance', 'Balance', providerMoney],
  ['next_recharge_date', 'Next recharge', providerDate],
  ['last_recharge_date', 'Last recharge', providerDate],
  ['last_recharge_amount', 'Last recharge amount', providerMoney],
];

/** The facts that are known, in their order. */
export const knownFacts = (info: Record<string, unknown>) =>
  DTH_INFO_FIELDS.map(
    ([key, label, words = cleanProviderValue]) => [label, words(info[key])] as const,
  ).filter(([, value]) => value !== '');
