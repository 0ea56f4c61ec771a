// What the years are made of: copies of the demo's own rows, so that they read as the rooms really write them.

/** SQL for the columns in which a copy differs. `p` is the row that is copied and `n` the copy's number. */
export type Changes = Record<string, string>;

export type Kind = {
  table: string;
  copies: number;
  /** Which of the demo's rows are copied. */
  where?: string;
  /** What the ledger knows the order by; its movements are copied with it. */
  known_as?: string;
  changes?: Changes;
};

export const DAYS = 100;
const EACH = 100_000;

/** A copy's own order id. */
export const NEW_ID = "CONCAT(p.letters, LPAD(n, 8, '0'))";

/** The administrator earns on every recharge, the whole chain on one order in twenty. */
export const WHOLE_CHAIN = 'CRC32(-n) % 20 = 0';

const ENDED = "status IN ('success', 'failed', 'rejected')";
const MOBILE = '6000000000 + CRC32(n) % 3000000';

const orders = (table: string, changes: Changes = {}, id = 'order_id'): Kind => ({
  table,
  copies: EACH,
  where: ENDED,
  known_as: id,
  changes: { [id]: NEW_ID, ...changes },
});

/** Business that stands in the ledger alone. */
const movements = (mode: string, known_as = 'orderid'): Kind => ({
  table: 'paymentreq',
  copies: EACH,
  where: `mode = '${mode}' AND status = 'success'`,
  known_as,
});

const SALE = `CAST(${NEW_ID} AS UNSIGNED)`;

export const KINDS: Kind[] = [
  {
    ...orders('recharges', {
      number: MOBILE,
      ref_id: "CONCAT('OP', n)",
      txn_id: "CONCAT('T', n)",
      date_time: "DATE_FORMAT(at, '%d-%b-%Y %h:%i:%s %p')",
    }),
    copies: 1_000_000,
    where: `${ENDED} AND is_dispute = ''`,
  },
  orders('gift_orders', { req_id: 'NULL', credits_json: `IF(${WHOLE_CHAIN}, p.credits_json, '[]')` }),
  orders('ekycpancard', { mobile: MOBILE }),
  orders('findpan', { uid: '200000000000 + n' }),
  orders('pancard'),
  orders('paam_apps', { mobile: MOBILE, ack_pdf: 'NULL' }),
  orders('couponreq'),
  orders('imb_accounts', { phone: MOBILE }),
  orders('p2n_withdrawals', {}, 'request_id'),
  { ...orders('cl_txn', { id: SALE, click_id: 'n + 100' }, 'id'), where: 'credited = 1' },
  movements('ONLINE'),
  movements('UTIAGENT'),
  movements('INSURANCEPOLICY', 'SUBSTRING(orderid, 3)'),
  { ...movements('PAYOUT'), copies: 10_000 },
  { table: 'cl_clicks', copies: 3 * EACH, changes: { campaign_id: '500000 + CRC32(n) % 300' } },
  {
    table: 'partner_orders',
    copies: EACH,
    changes: { user_id: 'p.user_id', partner_order: 'n', order_id: 'n' },
  },
  { table: 'complaint', copies: 10_000, changes: { status: '1', complaint_id: 'n' } },
  { table: 'api_admin_log', copies: EACH, changes: { user_id: 'p.user_id', username: 'p.username' } },
  ...['api_hook_log', 'api_msg_log', 'mk_log', 'p2n_log', 'hubble_log'].map((table) => ({
    table,
    copies: EACH,
  })),
  {
    table: 'mkb_billers',
    copies: 20_000,
    changes: { op_id: '500000 + n', name: "CONCAT(p.name, ' ', n)" },
  },
  {
    table: 'cl_campaigns',
    copies: 12_000,
    changes: { id: '500000 + n', name: "CONCAT(p.name, ' ', n)", domain: "CONCAT('s', n, '.', p.domain)" },
  },
  {
    table: 'hubble_brands',
    copies: 700,
    changes: { id: "CONCAT('COPY', n)", title: "CONCAT(p.title, ' ', n)" },
  },
];
