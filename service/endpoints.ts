/*
 * Ties each public address to the handler that answers it. `modules` is keyed by the name in the
 * address and `other_addresses` by a whole route, while `UPLOAD_MB` uses the names of `modules`
 * again, so a renamed module must be renamed in both. Some handlers come ready from their own
 * folder; others are wrapped here, where `joined` merges several action tables and throws if two
 * of them share an action. Its outer keys serve to name the tables in that error. The step that
 * follows a credited top-up, `rpay_after_credit`, is also handed in here, to each handler that
 * needs it.
 */
import { auth_actions } from './accounts/auth-endpoint.ts';
import { account_actions, account_endpoint } from './accounts/documents-endpoint.ts';
import { kyc } from './accounts/kyc/endpoint.ts';
import { user_actions } from './accounts/profile-endpoint.ts';
import { support } from './accounts/support-endpoint.ts';
import { admin_actions } from './admin-actions.ts';
import { bankacc } from './banking/accounts/endpoint.ts';
import { upiatm } from './banking/atm/endpoint.ts';
import { bbps } from './bills/bbps/endpoint.ts';
import { mkbill } from './bills/catalogue/endpoint.ts';
import { admin_endpoint } from './console/endpoint.ts';
import { cron_endpoint } from './frame/cron.ts';
import { endpoint, for_servers, type Handler, joined } from './frame/endpoint.ts';
import { gift } from './gifts/endpoint.ts';
import { hubble_hook } from './gifts/webhook.ts';
import { jobs } from './jobs.ts';
import { notify } from './messaging/endpoint.ts';
import { promo } from './money/promo/endpoint.ts';
import { pan } from './pan/endpoint.ts';
import { inspay } from './pan/nsdl/inspay-endpoint.ts';
import { paampan } from './pan/offline/endpoint.ts';
import { api_access_actions } from './partners/access/actions.ts';
import { partner } from './partners/endpoint.ts';
import { old_psa_status } from './partners/old-psa-status.ts';
import { rpay_after_credit } from './recharge/after-credit.ts';
import { recharge } from './recharge/endpoint.ts';
import { offers } from './recharge/offers.ts';
import { callback } from './routing/callback.ts';
import { shop } from './shop/endpoint.ts';
import { shop_hook } from './shop/postback.ts';
import { store_link } from './shop/sharing/page.ts';
import { team } from './team/endpoint.ts';
import { plan_actions } from './team/plan/actions.ts';
import { credit_actions, reports } from './team/reports/endpoint.ts';
import { insurance, utiagent } from './uti/agents/endpoints.ts';
import { hooks } from './uti/agents/hooks.ts';
import { utipan } from './uti/pan2/endpoint.ts';
import { tokens } from './uti/tokens/endpoint.ts';
import { activation_actions } from './wallet/activation/actions.ts';
import { activation_settle } from './wallet/activation/settle.ts';
import { wallet_actions } from './wallet/endpoint.ts';
import { payout_actions } from './wallet/payouts/request.ts';
import { add_money_actions, addmoney_actions } from './wallet/top-ups/endpoint.ts';
import { return_page } from './wallet/top-ups/return-page.ts';
import { razorpay_hook, tezhook } from './wallet/top-ups/webhooks.ts';

/** The front door: /portal_api/<name>.php and the module behind it. */
export const modules: Record<string, Handler> = {
  account: account_endpoint(joined({ account_actions, api_access_actions, credit_actions })),
  addmoney: endpoint(addmoney_actions(rpay_after_credit)),
  admin: admin_endpoint(admin_actions),
  auth: endpoint(joined({ auth_actions, activation_actions })),
  bankacc,
  bbps,
  callback,
  cron: cron_endpoint(jobs),
  gift,
  hubble_hook,
  hooks: for_servers(hooks),
  inspay,
  insurance,
  kyc,
  mkbill,
  notify,
  offers,
  paampan,
  pan,
  partner: for_servers(partner),
  // The arrow delays the call until a request comes; without it `return_page` would run once,
  // while this table is built. The same holds for the other two arrows below.
  pay_return: () => return_page(rpay_after_credit),
  promo,
  // This handler takes a second step, `activation_settle`, which neither `pay_return` nor
  // `tezhook` receives. The first step is the one that `addmoney`, `pay_return`, `tezhook` and
  // `wallet` get too, so a replacement for it has to reach all five places, or a top-up would be
  // followed up differently depending on the way by which its news arrives.
  razorpay_hook: () => razorpay_hook(rpay_after_credit, activation_settle),
  recharge,
  reports,
  s: store_link,
  shop,
  shop_hook,
  support,
  team,
  // Gets only the step after a credit, so settling an activation is not within its reach.
  tezhook: () => tezhook(rpay_after_credit),
  tokens,
  upiatm,
  user: endpoint(joined({ user_actions, plan_actions })),
  utiagent,
  utipan,
  wallet: endpoint(
    joined({ wallet_actions, payout_actions, add_money_actions: add_money_actions(rpay_after_credit) }),
  ),
};

/** Addresses outside /portal_api/ in the same frame, as Fastify writes routes. Their parameters are `request().path`. */
export const other_addresses: Record<string, Handler> = {
  '/api/psa/psa_status': for_servers(old_psa_status),
  '/api/psa/psa_status.php': for_servers(old_psa_status),
  '/s.php': store_link,
  // A chat's preview runs no script, so the app page could not send it on.
  '/s/:code(^[0-9a-fA-F]{6,8}$)': store_link,
  '/s/:code(^[0-9a-fA-F]{6,8}$)/': store_link,
  // As some QR codes write it.
  '/S/:code(^[0-9A-F]{6,8}$)': store_link,
};

/**
 * The modules that take more than one megabyte. Each has room for files somewhat too large,
 * so that their sender reads which one it was.
 */
export const UPLOAD_MB: Record<string, number> = { admin: 8, kyc: 16, paampan: 8, user: 8 };
