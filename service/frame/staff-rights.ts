// What an employee of the operator may do. Nothing here moves money, or changes an account, a rate, a key
// or a setting; an action that is not listed is refused.

export const STAFF_PERMS = {
  overview: 'Home: numbers of waiting work (no money figures)',
  view_orders: 'See recharge, PAN, token, UPI ATM and bank orders (no profit, balance or provider)',
  check_status: 'Check order status at the provider (the order updates by itself)',
  view_users: 'Search and open users (no balance, no rates)',
  support: 'Read queries and reply to them',
  kyc_view: 'See KYC details and pictures',
  kyc_full: 'See full Aadhaar and PAN numbers (otherwise they are hidden)',
  kyc_decide: 'Approve or reject KYC',
  nsdl_desk: 'NSDL Offline: list, search, prefill form, put on hold, PAAM answers',
  nsdl_docs: 'NSDL Offline: download the customer photo, signature and documents',
  nsdl_process: 'NSDL Offline: process / resubmit to PAAM (costs us a fee; daily limit)',
  nsdl_docedit: 'NSDL Offline: replace the photo, signature or documents PDF (the old file is kept)',
  nsdl_review:
    'NSDL Offline: read every field of an application (ID numbers hidden without "full Aadhaar and PAN")',
  nsdl_edit: 'NSDL Offline: correct fields of an application (PIN needed, old values are kept)',
  uti_objection: 'Mark or clear a PAN objection',
  promo_view:
    'Promo codes: see the codes, test a code for a customer and read the reports (cannot change or switch on anything)',
  dispute_decide:
    'Recharge disputes: see them and accept (the customer is refunded) or reject. Costs us money: give with care',
} as const;

/**
 * The keys of the catalogue are the type, so a right that is misspelt in the table below does not
 * compile. Rights stored for a member are plain text and get no such check: `known_rights` in
 * staff.ts drops each key that the catalogue lacks. Renaming a key here therefore takes that right
 * from everybody who holds it, until it is granted again under the new name.
 */
export type StaffPermission = keyof typeof STAFF_PERMS;

/**
 * The trim matters for lists that begin or end with a space or line break, since the split would
 * otherwise yield an empty name there. Line breaks inside a list count as spaces.
 */
const words = (text: string) => text.trim().split(/\s+/);

/** Each row: the rights of which one is enough, and the actions they open. */
const OPENS: ReadonlyArray<readonly [StaffPermission[], string]> = [
  [['overview'], 'dashboard'],
  [
    ['view_orders'],
    'gift_orders gift_order gift_stats svc_history pending_services upiatm_list bank_pending',
  ],
  [['view_orders', 'dispute_decide'], 'recharges recharge_filters'],
  [
    ['check_status'],
    'svc_check coupon_check psa_check upiatm_check bank_check paam_check uti_track uti_receipt',
  ],
  [['check_status', 'dispute_decide'], 'gift_check recharge_check'],
  [['dispute_decide'], 'recharge_dispute'],
  [['view_users'], 'users user_get global_search'],
  [['support'], 'complaints complaint_reply'],
  [['kyc_view'], 'kyc_list kyc_detail kyc_image kyc_file'],
  [['kyc_decide'], 'kyc_decide'],
  [
    ['nsdl_desk'],
    'paam_pending paam_apps paam_counts paam_prefill_link paam_hold paam_unhold paam_log paam_pan_ready',
  ],
  [['nsdl_docs'], 'paam_doc'],
  [['nsdl_process'], 'paam_process'],
  [['nsdl_docedit'], 'paam_doc_put'],
  [['nsdl_review', 'nsdl_edit'], 'paam_form_get'],
  [['nsdl_edit'], 'paam_form_save'],
  [['uti_objection'], 'uti_objection'],
  [['promo_view'], 'promo_options promo_list promo_report promo_test'],
];

/**
 * Turns the rows round, from action to rights: "recharges" leads to `view_orders` and
 * `dispute_decide`. An action written in two rows would keep the rights of the later row only, so
 * alternatives belong together in one row. Their order counts too: `staff_gate` takes the first
 * right that the member holds, and `limit_work` chooses limits by it. Whoever holds both rights
 * for "gift_check" passes as `check_status`, and the call counts towards the status checks.
 */
export const STAFF_ACTIONS: ReadonlyMap<string, StaffPermission[]> = new Map(
  OPENS.flatMap(([rights, actions]) => words(actions).map((action) => [action, rights] as const)),
);

/**
 * For these `staff_gate` writes a log entry with the id or search text, once the right and the
 * limits have let the call pass and before the action runs. A name here opens nothing; it needs
 * its row in `OPENS` as well.
 */
export const STAFF_LOGGED_READS = new Set(
  words(`kyc_detail kyc_image kyc_file paam_doc user_get global_search users paam_log paam_prefill_link
    paam_form_get`),
);

/** These show the one account whose number is `id`. */
export const STAFF_OPEN_ONE = new Set(words('user_get kyc_detail kyc_image kyc_file'));

/** Money, rates and providers: taken out of every answer, at any depth. */
export const STAFF_DROP_KEYS = new Set(
  words(`balance backup_balance profit debit_amt api_id api_name p_coupon e_coupon p_nsdl p_uti find_pan e_pan_rate
    plan_name wl_rate nsdl_id_charge bank_details payment_utr cost_extra prefill_cost has_login_key is_apiuser
    is_master callback nsdl_callback_url`),
);
