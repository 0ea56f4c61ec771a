// Everything that people open and that grows with the business, and how long each may take.

/** For each module its actions; what follows a "?" is sent with it. */
type Reads = Record<string, string>;

/**
 * The partner is asked these as they stand, and SHOPS and LEADERS are built on them, so a change
 * here reaches those readers too. An action may come twice with different fields, as
 * recent_numbers does for MOBILE and DTH.
 */
const MEMBERS: Reads = {
  account: 'offers margin',
  addmoney: 'history pending',
  auth: 'session login_history devices',
  bankacc: 'status history',
  bbps: 'categories history',
  gift: 'brands slides featured history',
  insurance: 'status history',
  mkbill: 'history',
  notify: 'poll list list?kind=admin list?kind=activity',
  paampan: 'status history',
  pan: 'nsdl_history find_pan_history',
  promo: 'offers?service=mobile',
  recharge: 'operators recent_numbers?type=MOBILE recent_numbers?type=DTH history',
  reports: 'commission_history income_summary income_report',
  shop: 'services history',
  support: 'list downloads',
  tokens: 'history',
  upiatm: 'status history',
  user: 'dashboard profile services rates commission refer',
  utiagent: 'status history',
  utipan: 'status history',
  wallet: 'balance history history?type=credit summary payout_info payout_history',
};

/**
 * A module named again replaces the whole string of MEMBERS and is not added to it. That is why
 * history and services are repeated here; leaving them out would drop those reads for shops.
 */
const SHOPS: Reads = {
  ...MEMBERS,
  mkbill: 'categories billers?category=Water history',
  shop: 'services home deals shops history shares',
};

/**
 * Takes two strings of MEMBERS and adds to them, so reads added there come along. It serves both
 * the super distributor and the top account.
 */
const LEADERS: Reads = {
  ...MEMBERS,
  recharge: `${MEMBERS.recharge} team_members history?member=BR1000000`,
  reports: `${MEMBERS.reports} downline_recharges downline_wallet downline_summary`,
  team: 'list list?parent_id=72000000 get?user_id=72000000 summary',
};

/**
 * Not built on MEMBERS: a site owner is asked for these four reads and no others.
 */
const SITE_OWNERS: Reads = {
  recharge: 'team_members history?member=*',
  reports: 'downline_recharges downline_wallet',
};

/**
 * Line breaks and indentation merely part the actions, for each_read() splits at any run of white
 * space. The text must not begin or end with white space, though, or an empty action would come of
 * it.
 */
const OFFICE: Reads = {
  admin: `dashboard dashboard?only=waiting global_search?q=RT1000001 global_search?q=98765
    users user_get?id=1 user_get?id=5 kyc_list audit_log hook_log staff_list staff_log?id=8 wl_list wl_get?site_id=2 plans
    rep_business rep_income rep_operator top_users top_users?by=wallet state_report rep_users rep_lastday
    recharges recharges?dispute=1 recharge_filters apis operators_full hubrech_state partners
    ledger_report ledger_report?sort=amount wallet_pending payout_list promo_list promo_options promo_report
    mkb_state mkb_list mkb_calls mk_logs
    bank_pending upiatm_pipeline upiatm_list upiatm_logs upiatm_withdrawals upiatm_topup_report
    gift_orders gift_stats gc_rates hubble_brands hubble_state
    paam_apps paam_counts paam_pending
    pending_services svc_history?service=nsdl svc_history?service=uti svc_history?service=find svc_history?service=token
    insurance_report psa_agents uti_users uti_wallet_list
    shop_state shop_dashboard shop_campaigns shop_categories shop_clicks shop_deals shop_shares shop_txns
    complaints msg_log notif_list notif_audience?audience=all mail_audience`,
};

/** Who asks, and his aims in milliseconds. */
export const READERS = [
  { who: 'shop', username: 'RT1000001', reads: SHOPS, day: 50, month: 50 },
  { who: 'partner', username: 'AP1000001', reads: MEMBERS, day: 500, month: 500 },
  { who: 'super distributor', username: 'BS1000000', reads: LEADERS, day: 500, month: 500 },
  {
    who: 'site owner',
    username: 'WL1000001',
    site: 'shop.localhost',
    reads: SITE_OWNERS,
    day: 500,
    month: 500,
  },
  { who: 'top account', username: 'ADMIN', reads: LEADERS, day: 500, month: 500 },
  { who: 'office', username: 'ADMIN', reads: OFFICE, day: 300, month: 1500 },
];

/** These sum up more than a day whatever is asked of them, and have a month's aim. */
export const OVERVIEWS = /^admin (\w*dashboard|global_search)/;

/** Every read is asked in each of these ways; what it does not know it ignores. Rare things take longest to find. */
export const WAYS = [
  { way: 'a day', days: 1, fields: {} },
  { way: 'a month', days: 30, fields: {} },
  { way: 'a day, searched', days: 1, fields: { search_input: '98765', q: '98765' } },
  { way: 'a month, searched', days: 30, fields: { search_input: '98765', q: '98765' } },
  { way: 'a month, pending', days: 30, fields: { status: 'pending' } },
];

/**
 * The name keeps the query, so two reads of one action can be told apart: "recharge
 * recent_numbers?type=MOBILE" has the module recharge and the fields action=recent_numbers and
 * type=MOBILE. OVERVIEWS is written for names of this form, so a change to it has to be made there
 * too.
 */
export const each_read = (reads: Reads) =>
  Object.entries(reads).flatMap(([module, actions]) =>
    actions.split(/\s+/).map((text) => {
      // Without a "?" the query is undefined, URLSearchParams comes out empty, and the action goes
      // alone. A second "?" would cut off what follows it, and a query field called action would
      // override the action itself.
      const [action, query] = text.split('?');
      return {
        name: `${module} ${text}`,
        module,
        fields: { action, ...Object.fromEntries(new URLSearchParams(query)) },
      };
    }),
  );
