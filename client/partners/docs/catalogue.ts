// Every action that a partner's programmer reads about.

/** An action requires every field that has no tag. */
export type Field = readonly [name: string, hint: string, tag?: string];

/**
 * The action is what the partner sends, and it also finds the samples and serves as the key of the
 * card, so it must match the samples exactly and occur once. A note is shown last in the card, and
 * left out when absent.
 */
export type Endpoint = { action: string; title: string; text: string; fields: Field[]; note?: string };

/**
 * For actions that place something new: the partner makes up the id. HIS_ID is for asking about an
 * order that already exists.
 */
const NEW_ID: Field = ['orderid', 'your unique id'];
const HIS_ID: Field = ['orderid', 'your orderid'];
/**
 * Shared by operators and operator_check. Its tag makes it optional, and the default for a call
 * without it is named in the hint.
 */
const TYPE: Field = ['type', 'MOBILE (default) or DTH', 'optional'];

/**
 * status and dispute stand here with recharge, though status serves orders of the other groups
 * too. The three outcomes of a dispute are read from the field dispute in the answer of status,
 * not from the status itself: an accepted one shows "Success" there while the order turns Failed.
 */
const RECHARGE: Endpoint[] = [
  {
    action: 'recharge',
    title: 'Recharge a mobile or DTH',
    text: 'You pay the amount minus your plan commission. The same number within 10 minutes is refused.',
    fields: [
      ['mobile', '10 digit mobile, or the DTH customer id'],
      ['opt', 'operator id (see operators)'],
      ['amount', 'recharge amount'],
      ['orderid', 'your own unique id: 6-40 letters, digits, - or _'],
    ],
    note: 'Sending the same orderid again (for example after a timeout) never charges twice: you get the first answer back with "duplicate": true.',
  },
  {
    action: 'status',
    title: 'Order status',
    text: 'State of ANY order you placed (recharge, PAN, find PAN, token, PSA). You can only see your own.',
    fields: [HIS_ID],
  },
  {
    action: 'dispute',
    title: 'Dispute a recharge',
    text: 'For a Success recharge older than 3 minutes. Once per order.',
    fields: [HIS_ID],
    note: 'Pending means that we look into it; no callback follows. status shows the outcome in dispute: "Yes" while it is open, "Success" when it was accepted (the order is then Failed and refunded), "Rejected" when the recharge stands.',
  },
];

/**
 * The notes matter here because two answers depart from their general meaning. Success of nsdl_new
 * says that the link is ready, not that the PAN is done; Failed of nsdl_incomplete says that no
 * link came, not that the money went back. nsdl_correction has no card of its own and is named in
 * the text of nsdl_new.
 */
const NSDL: Endpoint[] = [
  {
    action: 'nsdl_new',
    title: 'New PAN / PAN correction',
    text: "Creates the application and gives you a link. Open the link in the customer's browser. nsdl_correction takes the same fields.",
    fields: [
      NEW_ID,
      ['mobile', 'customer mobile'],
      ['email', 'customer email'],
      ['name', 'customer name'],
      ['gender', 'M or F'],
      ['mode', 'EKYC (no signature) or ESIGN (signature + photo)'],
      ['redirectionurl', 'https page where the customer returns', 'optional'],
    ],
    note: 'Success here means the link is ready. The PAN itself finishes later: you get a callback (status success/failed with the acknowledgement number in opid). A failed application is refunded. The same orderid again gives the link again.',
  },
  {
    action: 'nsdl_incomplete',
    title: 'Continue an open application',
    text: 'A fresh link for an application that is still pending.',
    fields: [['orderid', 'orderid of the application']],
    note: 'Failed here means only that there is no fresh link. The application is still open and paid for: ask nsdl_status for its end, and do not send it anew.',
  },
  {
    action: 'nsdl_status',
    title: 'Application status',
    text: "Same answer as status. Success carries the acknowledgement number in opid. While it is Pending, url is the customer's link again.",
    fields: [HIS_ID],
  },
];

/**
 * find_pan_status is told in the note only. An action named in a text like this gets no card,
 * command or samples; for those it needs an entry of its own.
 */
const FIND_PAN: Endpoint[] = [
  {
    action: 'find_pan',
    title: 'Find a PAN by Aadhaar',
    text: 'Charges your Find PAN rate.',
    fields: [
      NEW_ID,
      ['name', 'name as on Aadhaar'],
      ['uid', '12 digit Aadhaar'],
      ['dob', 'YYYY-MM-DD (DD/MM/YYYY also works)'],
    ],
    note: 'find_pan_status {orderid} gives the same answer later.',
  },
];

/**
 * The actions build on one another: psa_create registers an agent, psa_list shows the PSA ids, and
 * coupon_buy and psa_password_reset take such an id as vle_id. In psa_status both fields are
 * tagged optional although one of the two is needed; a tag cannot say "either", so the text does.
 */
const PSA: Endpoint[] = [
  {
    action: 'psa_create',
    title: 'Create a PSA agent',
    text: 'Registers a new UTI PSA agent through PAN Mitra. The PSA activation charge is debited and refunded if it fails.',
    fields: [
      NEW_ID,
      ['vle_name', 'agent name'],
      ['vle_shop', 'shop name'],
      ['vle_mob', 'agent mobile'],
      ['vle_email', 'agent email'],
      ['vle_dist', 'district'],
      ['vle_state', 'state'],
      ['vle_pin', '6 digit PIN code'],
      ['vle_uid', 'Aadhaar'],
      ['vle_pan', 'PAN'],
    ],
    note: 'Aadhaar and PAN go to PAN Mitra only; we do not keep them in logs.',
  },
  {
    action: 'psa_status',
    title: 'PSA agent status',
    text: "Send orderid, or the agent's vle_mob. When approved it also returns registration_code and login_url.",
    fields: [
      ['orderid', 'your orderid', 'optional'],
      ['vle_mob', 'agent mobile (instead of orderid)', 'optional'],
    ],
  },
  {
    action: 'coupon_buy',
    title: 'Buy UTI tokens',
    text: 'At least 2 tokens, for a PSA id of yours (psa_list shows them).',
    fields: [NEW_ID, ['vle_id', 'PSA id'], ['qty', '2 or more']],
    note: 'coupon_status {orderid} gives the state later.',
  },
  {
    action: 'psa_list',
    title: 'My PSA ids and token rate',
    text: 'coupon_rate is the same call.',
    fields: [],
  },
  {
    action: 'coupon_history',
    title: 'Token history',
    text: 'Your newest 200 token orders.',
    fields: [
      ['from_date', 'YYYY-MM-DD, default 30 days back', 'optional'],
      ['to_date', 'YYYY-MM-DD, default today', 'optional'],
    ],
  },
  {
    action: 'psa_password_reset',
    title: 'PSA password reset',
    text: 'Asks PAN Mitra to reset the PSA password of one of your agents.',
    fields: [['vle_id', 'PSA id from psa_list']],
  },
];

/**
 * Calls that only ask or refresh and place no order, hence no orderid in their fields. Their
 * answers feed other calls: operator_id goes into opt of recharge, and the circle from
 * operator_check into circle_code of plans. The cards for plans and dth_info each stand for
 * several related actions, whose names and fields are in the text.
 */
const LOOK_UPS: Endpoint[] = [
  { action: 'balance', title: 'Wallet balance', text: 'Your spendable balance.', fields: [] },
  {
    action: 'operators',
    title: 'Operator ids',
    text: 'Use the operator_id as opt in recharge.',
    fields: [TYPE],
  },
  {
    action: 'operator_check',
    title: 'Which operator is this number?',
    text: 'Operator and circle of a number.',
    fields: [['number', 'mobile / DTH id'], TYPE],
  },
  {
    action: 'plans',
    title: 'Mobile plans and offers',
    text: 'plans (all plans) and roffer (special offers for one number).',
    fields: [
      ['number', '10 digit mobile'],
      ['operator', 'operator id'],
      ['circle_code', 'circle, from operator_check (plans only)', 'optional'],
    ],
  },
  {
    action: 'dth_info',
    title: 'DTH plans and customer info',
    text: 'dth_plans {operator}; dth_info, dth_offers and dth_refresh {number, operator}.',
    fields: [
      ['number', 'DTH customer id'],
      ['operator', 'DTH operator id'],
    ],
  },
];

/**
 * The order is that of the tabs, and the first group is the one open at the start, so the list may
 * not be empty. Each value must be unique, because the chosen group is found by it; the label can
 * be changed freely.
 */
export const GROUPS = [
  { value: 'recharge', label: 'Recharge', endpoints: RECHARGE },
  { value: 'nsdl', label: 'NSDL PAN', endpoints: NSDL },
  { value: 'findpan', label: 'Find PAN', endpoints: FIND_PAN },
  { value: 'psa', label: 'PSA and tokens', endpoints: PSA },
  { value: 'wallet', label: 'Wallet and look-ups', endpoints: LOOK_UPS },
];
