import { forget_strangers } from './accounts/sign-in/history.ts';
import { after_response } from './frame/answer.ts';
import type { Job } from './frame/cron.ts';
import { remove_old_limits } from './frame/limits.ts';
import { forget_old_claims } from './routing/claims.ts';
import { settle_pending_orders } from './routing/pending-orders.ts';
import { save_daily_total } from './wallet/daily-total.ts';

/** Every background job, in the order in which a run does them. */
export const jobs: Job[] = [
  {
    name: 'recharge',
    lock: 'recharge',
    run: async (over) => ({ recharge: await settle_pending_orders(over) }),
  },
  { name: 'balance', lock: 'balance', run: async () => ({ balance: await save_daily_total() }) },
  {
    name: 'tidy',
    lock: 'tidy',
    // Rows that nobody needs any more. Nobody waits for it, and it has nothing to tell.
    run: async () => {
      for (const forget of [remove_old_limits, forget_strangers, forget_old_claims]) after_response(forget);
      return {};
    },
  },
];
