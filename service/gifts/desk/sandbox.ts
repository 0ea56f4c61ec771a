// Orders at Hubble's test server. They cost nothing and belong to no member.

import { NOTHING, paise } from '../../../contract/money.ts';
import { execute, exists } from '../../database/sql.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { cut } from '../../frame/text.ts';
import { new_order_id } from '../../money/order-id.ts';
import {
  type HubbleAnswer,
  hbl_call,
  hbl_http,
  hbl_token,
  hbl_why,
  is_accepted,
} from '../../routing/hubble/client.ts';
import { by_reference, ORDER_WORDS, ORDERS, order_body, read_order } from '../../routing/hubble/orders.ts';

/** Both are "processing" at first; then the first succeeds and the second fails. */
const HBL_TESTS = {
  flipkart: { brand: 'Flipkart', product: '01GMMNJECTDZAG2YS61K58HVG8', amount: 50 },
  myntra: { brand: 'Myntra', product: '01GMAW9HTBB70C8WQQTHW6R8SR', amount: 500 },
};

/**
 * A made-up buyer, so that no member's name or mail address is sent with a test order.
 */
const TESTER = { owner_name: 'Test User', email_id: 'test@example.com' };

/**
 * Chooses no environment itself: hubble_run selects the test one before it calls this or
 * hbl_check_order.
 */
export async function hbl_test_order(which: keyof typeof HBL_TESTS): Promise<string> {
  const { brand, product, amount } = HBL_TESTS[which];
  // The token is fetched first, so a failed login leaves no order row behind.
  const [token, order_id] = [await hbl_token(), new_order_id('KAVTEST')];
  // Stored before the call, so an order whose answer never arrives still has a reference that can
  // be checked later.
  await execute(
    "INSERT INTO hubble_test_orders (reference_id, brand, amount, status, created_at) VALUES (?, ?, ?, 'SENDING', NOW())",
    [order_id, brand, amount],
  );
  // One card of the full amount makes the face equal to it: 50 rupees are sent to order_body as
  // 5000 paise.
  const lines = [{ denomination: amount, quantity: 1 }];
  const body = order_body({ product, order_id, lines, face: paise(amount), buyer: TESTER, pool: NOTHING });
  return hbl_save_order(order_id, await hbl_http(`order ${brand}`, 'POST', ORDERS, body, token));
}

export async function hbl_check_order(reference: string): Promise<string> {
  if (!(await exists('hubble_test_orders WHERE reference_id = ?', [reference])))
    throw bad_input('Test order not found.');
  const answer = await hbl_call('status', by_reference(reference));
  // Throwing here keeps the stored status; a failed lookup says nothing about the order itself.
  if (answer.http !== 200) throw new ApiException(hbl_why(answer), 'PROVIDER');
  return hbl_save_order(reference, answer);
}

async function hbl_save_order(reference: string, answer: HubbleAnswer): Promise<string> {
  const { word, id, reason } = read_order(answer.data);
  // A known word in an accepted answer is stored as it came. Otherwise a 4xx answer means REFUSED,
  // and the rest is UNKNOWN, such as a 500 or an accepted answer with a strange word, because the
  // order may exist after all.
  const [status, note, order_id] =
    is_accepted(answer) && ORDER_WORDS.includes(word)
      ? [word, reason, id]
      : [answer.http >= 400 && answer.http < 500 ? 'REFUSED' : 'UNKNOWN', hbl_why(answer), ''];
  // An empty order_id is passed as NULL, and COALESCE then keeps the id saved earlier.
  await execute(
    `UPDATE hubble_test_orders SET status = ?, note = ?, order_id = COALESCE(?, order_id), updated_at = NOW()
     WHERE reference_id = ?`,
    [status, cut(note, 255), order_id || null, reference],
  );
  return note ? `${status}: ${note}` : status;
}
