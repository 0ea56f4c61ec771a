/*
 * Decides whether a gift card order may go ahead, by throwing when it may not and returning
 * nothing when it may. check_limits goes from the single order to the buyer's day, then to the day
 * of all buyers, and last to the wallet's balance. The sums are read from the orders themselves
 * and leave out failed ones, so a failed order gives its room back. What counts is the face value
 * in paise, not what the buyer pays. The new order's face is added to each sum, so its row must
 * not be in the table yet.
 */
import { type Paise, paise } from '../../../contract/money.ts';
import { fetch_one, fetch_value, type Value } from '../../database/sql.ts';
import { today } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { with_commas } from '../../frame/text.ts';
import { go_limit, hbl_get } from '../../routing/hubble/store.ts';
import { last_reading } from '../../routing/hubble/wallet.ts';

export const not_available = () =>
  new ApiException('This gift card is not available right now. Please try later.', 'NOT_AVAILABLE', 409);

const over_limit = (words: string) => new ApiException(words, 'LIMIT');

/**
 * The condition becomes part of the SQL text, so it must be a fixed phrase with its values passed
 * apart. The start of the day is the last placeholder and must stay last. A sum over no rows is
 * NULL, hence the 0.
 */
const ordered_today = async (whose: string, ...values: Value[]): Promise<Paise> =>
  paise(
    (await fetch_value(
      `SELECT SUM(face) FROM gift_orders
       WHERE ${whose} AND status IN ('sending', 'processing', 'success') AND created_at >= ?`,
      [...values, today()],
    )) ?? 0,
  );

/** Under the buyer's lock, so that orders at once are counted one after another. */
export async function check_limits(buyer: { id: number }, face: Paise): Promise<void> {
  const order_max = await go_limit('order_max');
  if (face > order_max)
    throw over_limit(`The biggest gift card order is Rs.${with_commas(order_max / 100)}.`);

  const day_max = await go_limit('day_max');
  // Reaching the limit exactly is allowed: with Rs.5,000 a day and Rs.4,000 ordered, Rs.1,000 more
  // passes.
  if ((await ordered_today('user_id = ?', buyer.id)) + face > day_max)
    throw over_limit(
      `Your gift card limit for today is Rs.${with_commas(day_max / 100)}. Try again tomorrow.`,
    );

  const total_day = await go_limit('total_day');
  // Zero means no common limit here, whereas a zero in the two above would refuse every face above
  // 0.
  if (total_day > 0) {
    // Different buyers take turns at the limit's own row.
    await fetch_one("SELECT 1 FROM hubble_kv WHERE k = 'gc_total_day' FOR UPDATE");
    if ((await ordered_today('TRUE')) + face > total_day)
      throw over_limit('Gift cards are paused for today. Please try tomorrow.');
  }

  // The balance is compared only when the setting is on and a reading is there; without a reading
  // the order passes.
  const wallet = (await hbl_get('gc_block_low')) === '1' ? await last_reading(3600) : null;
  if (wallet && paise(wallet.balance) < face) throw not_available();
}
