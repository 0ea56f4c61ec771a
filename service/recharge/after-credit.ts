import type { AfterCredit } from '../wallet/top-ups/credit.ts';
import { find_intent } from './at-gateway/intent.ts';
import { rpay_run } from './at-gateway/run.ts';

/** Follows every credit of a top-up, whichever path made it. */
export const rpay_after_credit: AfterCredit = async (order_id) => {
  const intent = await find_intent("pay_order = ? AND state = 'awaiting'", order_id);
  if (intent) await rpay_run(intent);
};
