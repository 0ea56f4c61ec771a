/*
 * Turns the amounts and quantities a buyer asked for into a basket, or throws the first rule they
 * break as a message for that buyer. Lines for the same amount are merged first, then each amount
 * is held against the brand's own restrictions, then the totals. Everything is counted in whole
 * rupees until the face value is turned into paise at the very end.
 */
import type { GiftOrderLine } from '../../../contract/gifts.ts';
import { type Paise, paise } from '../../../contract/money.ts';
import { bad_input } from '../../frame/errors.ts';
import { as_number, number_in, read_record } from '../../frame/json.ts';
import { with_commas } from '../../frame/text.ts';

/** Which amounts Hubble sells of a brand, from its `amountRestrictions`. Null where it names no bound. */
export function amount_rules(amounts: string | null) {
  const sent = read_record(amounts ?? '');
  const fixed = Array.isArray(sent.denominations) ? sent.denominations : [];
  // Denominations may come as texts: "500" becomes 500, so that the later `includes` can match it.
  // Entries that are no number are dropped.
  return {
    denominations: fixed.map(as_number).filter((amount) => amount !== null),
    min_card: number_in(sent, 'minVoucherAmount'),
    max_card: number_in(sent, 'maxVoucherAmount'),
    per_order: number_in(sent, 'maxVouchersPerOrder'),
    per_denom: number_in(sent, 'maxVouchersPerDenomination'),
    denoms: number_in(sent, 'maxDenominationsPerOrder'),
    min_order: number_in(sent, 'minOrderAmount'),
    max_order: number_in(sent, 'maxOrderAmount'),
  };
}

/**
 * The values are unknown because nobody has checked them yet; `whole` does that.
 */
export type AskedLine = Partial<Record<keyof GiftOrderLine, unknown>>;

export type Basket = { lines: GiftOrderLine[]; qty: number; face: Paise };

const whole = (value: unknown, most = Infinity): number => {
  // A value that is no number counts as 0 and so fails the test for less than 1, just as 99.5
  // fails the one for integers.
  const number = as_number(value) ?? 0;
  if (!Number.isInteger(number) || number < 1 || number > most)
    throw bad_input('Check the amount and quantity.');
  return number;
};

/** One line for each amount, in the order in which the amounts first came. */
function merged(asked: AskedLine[]): GiftOrderLine[] {
  // Counts the lines as asked, before merging: 31 lines of one amount are refused too.
  if (asked.length === 0 || asked.length > 30) throw bad_input('Choose the amount of the gift card.');
  const quantities = new Map<number, number>();
  for (const line of asked) {
    const amount = whole(line.denomination);
    // The limit of 200 holds for each asked line, not for their sum. Lines of 500 × 2 and "500" ×
    // 3 meet under the number 500 and become one line of 5.
    quantities.set(amount, (quantities.get(amount) ?? 0) + whole(line.quantity, 200));
  }
  return [...quantities].map(([denomination, quantity]) => ({ denomination, quantity }));
}

const rs = (amount: number) => `Rs.${with_commas(amount)}`;

/** What was asked for, if Hubble sells the brand so. */
export function go_lines({ amounts }: { amounts: string | null }, asked: AskedLine[]): Basket {
  const lines = merged(asked);
  const { denominations, per_denom, denoms, per_order, min_order, max_order, ...card } =
    amount_rules(amounts);
  const [min, max] = [card.min_card ?? 1, card.max_card ?? 1_000_000];
  for (const { denomination } of lines) {
    // A list of denominations overrules the bounds: they are looked at only when the list is
    // empty.
    if (denominations.length > 0 && !denominations.includes(denomination))
      throw bad_input(`${rs(denomination)} is not sold for this gift card.`);
    if (denominations.length === 0 && (denomination < min || denomination > max))
      throw bad_input(`Choose an amount between ${rs(min)} and ${rs(max)}.`);
  }
  const qty = lines.reduce((sum, { quantity }) => sum + quantity, 0);
  const face = lines.reduce((sum, { denomination, quantity }) => sum + denomination * quantity, 0);
  // From here on a limit of null or 0 means no limit.
  if (per_denom && lines.some(({ quantity }) => quantity > per_denom))
    throw bad_input(`You can buy at most ${per_denom} of the same amount in one order.`);
  if (denoms && lines.length > denoms)
    throw bad_input(`You can choose at most ${denoms} different amounts in one order.`);
  if (per_order && qty > per_order)
    throw bad_input(`You can buy at most ${per_order} gift cards in one order.`);
  if (min_order && face < min_order) throw bad_input(`The smallest order is ${rs(min_order)}.`);
  // Two cards of 501 make 1,002 and break a limit of 1,000, though each card alone would pass.
  if (max_order && face > max_order) throw bad_input(`The biggest order is ${rs(max_order)}.`);
  return { lines, qty, face: paise(face) };
}
