import { fetch_all } from '../database/sql.ts';
import { now } from '../frame/clock.ts';
import { failure_line, lines_about } from '../frame/cron.ts';
import { with_commas } from '../frame/text.ts';
import { hbl_get, hbl_put } from '../routing/hubble/store.ts';
import { gc_balance_check } from '../routing/hubble/wallet.ts';
import { hbl_small_sweep } from './catalogue/downloads.ts';
import { gh_apply_discounts, gh_usual_discounts } from './catalogue/news.ts';
import { type GiftOrder, OPEN } from './orders/order.ts';
import { go_refresh } from './orders/outcome.ts';

async function run(over: AbortSignal): Promise<string[]> {
  if (!(await hbl_get('live_client_id'))) return ['not set up'];
  const lines = [`discounts changed: ${await gh_apply_discounts()}`];
  // Those that nobody has asked about for longest, so that ten stuck orders do not keep the others waiting.
  const open = await fetch_all<GiftOrder>(
    `SELECT * FROM gift_orders WHERE ${OPEN}
     AND created_at <= NOW() - INTERVAL 60 SECOND
     ORDER BY COALESCE(asked_at, created_at), id LIMIT 10`,
  );
  lines.push(...(await lines_about(open, over, (order) => go_refresh(order, 120))));
  const usual = await gh_usual_discounts().catch((error) => failure_line(error, 'discounts'));
  if (usual) lines.push(`usual discounts read: ${usual}`);
  await hbl_put('gc_cron', now());
  await hbl_small_sweep(over.aborted ? 0 : 5);
  const wallet = await gc_balance_check();
  return [...lines, `wallet: ${wallet ? with_commas(wallet.balance, 2) : 'unknown'}`];
}

/** Today's discounts, the open orders, missing small pictures, and the wallet at Hubble. */
export const gh_cron = (over: AbortSignal): Promise<string[] | string> => run(over).catch(failure_line);
