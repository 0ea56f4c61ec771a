import type { ApplicationService } from '../contract/uti.ts';
import { forget_number_codes } from './accounts/registration/mobile-check.ts';
import { forget_reset_codes } from './accounts/sign-in/account-codes.ts';
import { forget_strangers } from './accounts/sign-in/history.ts';
import { job_imb_accounts } from './banking/accounts/outcome.ts';
import { job_upiatm_fees } from './banking/atm/activation.ts';
import { job_upiatm } from './banking/atm/outcome.ts';
import { forget_bills } from './bills/bill-token.ts';
import { forget_old_calls } from './database/steps.ts';
import { after_response } from './frame/answer.ts';
import { type Job, type Step, step } from './frame/cron.ts';
import { remove_old_limits } from './frame/limits.ts';
import { gh_cron } from './gifts/job.ts';
import { job_notices } from './messaging/broadcasts/job.ts';
import { job_pan_find } from './pan/find/outcome.ts';
import { job_pan_nsdl3 } from './pan/nsdl/outcome.ts';
import { job_pan_nsdl } from './pan/nsdl/web-applications.ts';
import { job_paam_apps } from './pan/offline/outcome.ts';
import { job_partner_psa } from './partners/orders/status.ts';
import { rpay_after_credit } from './recharge/after-credit.ts';
import { job_recharge_intents } from './recharge/at-gateway/job.ts';
import { forget_old_claims } from './routing/claims.ts';
import { settle_pending_orders } from './routing/job.ts';
import { settle_tez_disputes } from './routing/tez/disputes.ts';
import { shop_steps } from './shop/job.ts';
import { sum_busy_days } from './team/reports/busy-days.ts';
import { job_insurance_fees } from './uti/agents/lost-fees.ts';
import { job_pan_uti } from './uti/pan2/outcome.ts';
import { job_psa } from './uti/psa/check.ts';
import { job_coupons } from './uti/tokens/outcome.ts';
import { job_activations } from './wallet/activation/job.ts';
import { save_daily_total } from './wallet/daily-total.ts';
import { job_wallet_orders } from './wallet/top-ups/job.ts';

/** What has had its time. Nobody waits for it, and it has nothing to tell. */
const tidy: Step = async () => {
  for (const forget of [
    remove_old_limits,
    forget_strangers,
    forget_reset_codes,
    forget_number_codes,
    forget_bills,
    forget_old_claims,
    () => forget_old_calls('mk_log'),
    () => forget_old_calls('hubble_log'),
  ])
    after_response(forget);
  return {};
};

/** They ask the companies about what waits, by its key at the office's desk. */
const PAN_STEPS: Record<ApplicationService, Step[]> = {
  uti: [step('pan_uti', (over) => job_pan_uti(10, over))],
  find: [step('pan_find', (over) => job_pan_find(10, over))],
  nsdl: [step('pan_nsdl3', job_pan_nsdl3), step('pan_nsdl', job_pan_nsdl)],
};

/** Every background job, in the order in which a run does them. */
export const jobs: Job[] = [
  // Pending recharges.
  { name: 'recharge', steps: [step('recharge', settle_pending_orders)] },
  // Complaints that TezExchange has decided.
  { name: 'recharge', lock: 'tezdispute', steps: [step('tez_dispute', settle_tez_disputes)] },
  // Sales and stores of the affiliate networks.
  { name: 'shop', steps: shop_steps },
  // Top-ups, then the recharges that waited for them, and the fees of new accounts.
  {
    name: 'wallet',
    steps: [
      step('wallet', (over) => job_wallet_orders(rpay_after_credit, over)),
      step('recharge_intents', job_recharge_intents),
      step('activations', job_activations),
    ],
  },
  // What was asked for on behalf of customers.
  { name: 'pan', steps: Object.values(PAN_STEPS).flat() },
  // Gift card orders and brands.
  { name: 'gift', steps: [step('gift', gh_cron)] },
  // What all wallets hold, once a day.
  { name: 'balance', steps: [step('balance', save_daily_total)] },
  // Bank accounts, then NSDL Offline.
  {
    name: 'bank',
    steps: [
      step('bank', (over) => job_imb_accounts(8, over)),
      step('paam', (over) => job_paam_apps(8, over)),
    ],
  },
  // Tokens, PSA agents, then the partners' agents.
  {
    name: 'tokens',
    steps: [
      step('coupons', (over) => job_coupons(10, over)),
      step('psa', (over) => job_psa(10, over)),
      step('partner_psa', (over) => job_partner_psa(10, over)),
    ],
  },
  // Insurance fees whose activation broke off.
  { name: 'insurance', steps: [step('insurance_fees', job_insurance_fees)] },
  // Broadcasts whose time has come.
  { name: 'notices', steps: [step('notices', job_notices)] },
  // Cash withdrawals, then activations that broke off.
  {
    name: 'upiatm',
    steps: [step('upiatm', (over) => job_upiatm(10, over)), step('upiatm_fees', job_upiatm_fees)],
  },
  // What past days have given: the bonuses of promotion codes, and the commissions of busy accounts.
  { name: 'sums', steps: [sum_busy_days] },
  // Old rows.
  { name: 'tidy', steps: [tidy] },
];
