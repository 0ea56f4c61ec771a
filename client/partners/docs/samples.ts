// Answers as the service gives them, with values that belong to nobody.

export type Word = 'Success' | 'Pending' | 'Failed';

/**
 * Beyond status and message the fields differ by action, and the test checks their names against
 * real answers.
 */
type Sample = { status: Word; message: string; [field: string]: unknown };

/**
 * Takes the status first, so that one maker for each status can be kept and reused. The fields are
 * spread last: one named `status` or `message` would replace the outer value, which is why other
 * statuses stand deeper or under another name.
 */
const answer =
  (status: Word) =>
  (message: string, fields: object = {}): Sample => ({ status, message, ...fields });
const [success, pending, failed] = [answer('Success'), answer('Pending'), answer('Failed')];

const orderid = 'ORDER-1001';
const mobile = '9000000000';
const opid = 'BR000123456';
/**
 * Without a prefix it is the bare id; `ours('PRT')` gives PRT260105150405A1B2C3. Samples that use
 * the same prefix therefore speak of the same transaction.
 */
const ours = (prefix = '') => `${prefix}260105150405A1B2C3`;
const vle_id = `PANM-${mobile}`;

/**
 * The parameter hides the constant of the same name. Pending and failed samples pass an empty
 * string, so the field stays in the answer without a value.
 */
const recharge = (opid: string) => ({ mobile, amount: '299.00', orderid, opid, refid: ours() });
/**
 * The sums agree across the samples, which start from a wallet of 1510.60: 1510.60 - 289.60 =
 * 1221.00. A failed recharge puts 1510.60 back over this balance. Whoever changes one amount must
 * follow it through the others.
 */
const charged = { debited: '289.60', balance: '1221.00' };
const later = { dispute: '', date_time: '2026-01-05 15:04:05' };
/**
 * The status of the application is apart from that of the answer: nsdl_new answers Success while
 * its application is still Pending.
 */
const application = (application_status: string) => ({
  txid: ours('PRT'),
  number: mobile,
  orderid,
  application_status,
});
const search = { orderid, txid: ours('PFAPI') };
const agent = { orderid, vle_mob: mobile };
/**
 * The amount is the quantity times the rate: 2 x 104.00 = 208.00. The purchase and its line in the
 * history both spread these fields, so they show the same order.
 */
const tokens = { vle_id, vle_name: 'Asha Rao', qty: 2, rate: '104.00', amount: '208.00' };
/**
 * The balance is a parameter because it depends on the ending: 1510.60 - 208.00 = 1302.60 when
 * bought or pending, and the full 1510.60 when the purchase failed.
 */
const bought = (balance: string) => ({ orderid, txid: ours(), ...tokens, balance });

/** The first answer of each kind, in short. */
export const SHORT_SAMPLES = {
  Success: success(`Success! RefID: ${opid}`, { orderid, opid }),
  Pending: pending('Recharge is Pending!', { orderid, opid: '' }),
  Failed: failed('Recharge Failed', { orderid, opid: '' }),
  Error: failed('Wallet Insufficient Balance!', { code: 'LOW_BALANCE' }),
};

/** By action. The customer's link leads to the API's own address. */
export function samplesAt(address: string): Record<string, Sample[]> {
  // The values go into the query unescaped, which works while they hold just letters, digits and
  // hyphens. The last one is 16 characters repeated to 32.
  const url = `${address}?action=nsdl_go&process_id=${orderid}&txid=${ours('PRT')}&t=${'0123456789abcdef'.repeat(2)}`;
  // Shared by the samples that hand out the link. In nsdl_new the application's fields are spread
  // after it and repeat `txid` and `number` with equal values, so nothing changes.
  const link = { txid: ours('PRT'), url, number: mobile };
  // Every documented action needs an entry here, as the test reads each one without a fallback.
  // Money is written as text with two decimals, which keeps the closing zero of 102.00.
  return {
    recharge: [
      success(`Success! RefID: ${opid}`, { ...recharge(opid), ...charged }),
      pending('Recharge is Pending!', { ...recharge(''), ...charged }),
      failed('Recharge Failed', { ...recharge(''), ...charged, balance: '1510.60' }),
    ],
    status: [
      success('Recharge Success', { ...recharge(opid), ...later }),
      pending('Recharge Pending', { ...recharge(''), ...later }),
      failed('Recharge Failed', { ...recharge(''), ...later }),
    ],
    dispute: [
      pending('Dispute raised. We will look into it.', { orderid }),
      failed('Only a successful order older than 3 minutes can be disputed.', { code: 'NOT_ELIGIBLE' }),
    ],
    nsdl_new: [
      success('Pan Redirection url created', {
        ...link,
        amount: '102.00',
        ...application('Pending'),
        balance: '1408.60',
      }),
      failed('Authorization Failed: Application not accepted', { orderid, txid: ours('PRT') }),
    ],
    nsdl_incomplete: [
      success('Pan Redirection url created', { ...link, orderid }),
      pending('Application Pending: no answer', { orderid }),
    ],
    nsdl_status: [
      success('881000000000001', { ...application('Success'), opid: '881000000000001' }),
      pending('Application pending: Pan Redirection url created', { ...application('Pending'), url }),
      failed('Aadhaar e-KYC failed', application('Failed')),
    ],
    find_pan: [
      success('PAN Found', { ...search, pan_no: 'ABCPE1234F', balance: '1470.60' }),
      pending('Request accepted. Please wait.', { ...search, balance: '1470.60' }),
      failed('Request failed: No PAN is linked to this Aadhaar', search),
    ],
    psa_create: [
      success(`Agent onboarded. PSA ID: ${vle_id}`, { ...agent, vle_id }),
      pending('Application pending', agent),
      failed('Authorization Failed: rejected by the provider (fee refunded)', agent),
    ],
    psa_status: [
      success(`Onboarding success. PSA ID: ${vle_id}`, {
        ...agent,
        vle_id,
        registration_code: '123456',
        login_url: 'https://psa.example/login',
      }),
      pending('Application pending', agent),
      failed('Onboarding failed. Rejected by the provider', agent),
    ],
    coupon_buy: [
      success('Coupon Purchased', bought('1302.60')),
      pending('Token generation in progress', bought('1302.60')),
      failed('Purchase Failed: Coupons are not available', bought('1510.60')),
    ],
    psa_list: [
      success('Successfully', { rate: '104.00', min_qty: 2, agents: [{ vle_id, name: 'Asha Rao' }] }),
    ],
    coupon_history: [
      success('Successfully', {
        count: 1,
        orders: [
          {
            date_time: later.date_time,
            ...tokens,
            remark: '2 coupons delivered',
            status: 'success',
            orderid,
          },
        ],
      }),
    ],
    psa_password_reset: [success('Password reset successfully', { vle_id })],
    balance: [success('Wallet balance fetched successfully', { balance: '1510.60' })],
    operators: [
      success('Successfully', {
        operators: [{ operator_id: '1', operator_name: 'Airtel', operator_type: 'MOBILE' }],
      }),
    ],
    operator_check: [
      success('Successfully', { data: { operator: '1', circle: 'Maharashtra', circle_code: '90' } }),
    ],
    plans: [
      success('Successfully', {
        data: { Popular: [{ rs: '299', desc: '1.5 GB a day', validity: '28 Days' }] },
      }),
    ],
    dth_info: [
      success('Successfully', {
        data: { customer_name: 'Asha Rao', customer_id: '3000000000', status: 'Active', balance: '120.50' },
      }),
    ],
  };
}
