import type { Job } from './frame/cron.ts';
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
];
