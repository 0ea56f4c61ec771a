/*
 * Works out which amounts a customer may pay for a catalogue bill. mkbill_limits joins the
 * biller's own limits, the sheet's and the order limit of the settings into one lowest and one
 * highest amount. mkbill_amount_rule then narrows that range by what the bill says is due, and
 * pay_catalogue_bill hands the resulting rule to chosen_amount.
 */
import type { Biller, CatalogueSettings } from '../../../contract/biller-desk.ts';
import { maybe_paise, NOTHING, type Paise, paise } from '../../../contract/money.ts';
import { is_record, read_record, text_in } from '../../frame/json.ts';
import { type AmountRule, due_of, type Limits, larger, smaller } from '../amounts.ts';
import type { BillRecord } from '../bill-token.ts';

type Limited = Pick<Biller, 'mode_limits' | 'channel_limits' | 'min_amt' | 'max_amt'>;

const MOST = paise(1_000_000_000);

/** The sheet's limits for cash, then the administrator's. */
export function mkbill_limits(biller: Limited, { order_max }: Pick<CatalogueSettings, 'order_max'>): Limits {
  const { Cash } = read_record(biller.mode_limits);
  // The two sources are not merged: once there is a Cash record, channel_limits is not read, even
  // for a limit that Cash leaves out.
  const sheet = is_record(Cash) ? Cash : read_record(biller.channel_limits);
  // The sheet counts in paise.
  const of_sheet = (name: string): Paise | null => maybe_paise(`${text_in(sheet, name).trim()}e-2`);
  const [least, most] = [biller.min_amt, biller.max_amt].map((own) => maybe_paise(own) ?? NOTHING) as [
    Paise,
    Paise,
  ];
  // A biller's own minimum replaces the sheet's, even a higher one, while the highest is the
  // smallest of all four. With a sheet max of 2000000 (Rs.20,000), no own maximum and an order_max
  // of 50,000, the highest is Rs.20,000.
  return {
    lowest: least > 0 ? least : larger(paise(1), of_sheet('min') ?? NOTHING),
    highest: smaller(MOST, of_sheet('max') ?? MOST, most > 0 ? most : MOST, paise(order_max)),
  };
}

export function mkbill_amount_rule(
  { exactness }: Pick<Biller, 'exactness'>,
  bill: BillRecord,
  limits: Limits,
): AmountRule {
  const due = due_of(bill);
  const rule = exactness.toLowerCase();
  const any = { ...limits, in_full: false };
  // Without a positive due there is nothing to be exact about, so only the limits hold.
  if (due <= 0) return any;
  // The due amount stands for both ends here, and the limits play no part: a due of Rs.500 gives
  // 500 to 500.
  if (rule === 'exact' || bill.part_ok === false) return { in_full: true, lowest: due, highest: due };
  if (rule === 'exact and above') return { ...any, lowest: larger(limits.lowest, due) };
  if (rule === 'exact and below') return { ...any, highest: smaller(limits.highest, due) };
  return any;
}
