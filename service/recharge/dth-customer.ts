/*
 * Looks up one DTH customer at the data provider: the offers made to him, the state of his
 * account, and a refresh of his box. Our operator id is first turned into the provider's code or
 * name, and an operator without one is refused, except in the refresh, which then falls back on
 * the account look-up. Answers vary in their field names, so records are normalised and read
 * through lists of possible keys before they take our own form.
 */
import { is_mobile } from '../../contract/numbers.ts';
import { ApiException } from '../frame/answer.ts';
import { is_record, own } from '../frame/json.ts';
import { capitalised, first_capital } from '../frame/text.ts';
import { DTH_MPLAN_CODES, DTH_NAMES } from './dth-codes.ts';
import { dth_months, type PlanOfferItem } from './dth-plans.ts';
import { ask_mplan, mplan_dth_key, mplan_v2 } from './mplan.ts';
import {
  dth_norm,
  dth_pick,
  dth_record,
  either,
  filled,
  is_numeric,
  provider_json,
} from './provider-json.ts';

/** Offers that the operator makes to one customer. */
export async function plan_dth_offers(number: string, operator: string): Promise<PlanOfferItem[]> {
  const operator_code = own(DTH_MPLAN_CODES, operator);
  if (!operator_code) throw new ApiException('Offers are not available for this operator.', 'NOT_FOUND');
  const records = await mplan_v2('DTH offers', 'dth_offer', { vc_number: number, operator_code });
  const offers = Array.isArray(records) ? records.filter(is_record) : [];
  // An answer that is not a list counts as empty, and offers without a numeric price are dropped,
  // so an answer with nothing usable ends in the NOT_FOUND below.
  const items = offers
    .filter(({ rs }) => is_numeric(rs))
    .map(({ rs, desc }) => ({ rs: String(rs), ...offer_words(String(desc ?? '').trim()) }));
  if (items.length === 0)
    throw new ApiException('No special offer for this customer right now.', 'NOT_FOUND');
  return items;
}

const title = (code: string) => capitalised(code.replaceAll('_', ' '));

/** "FLEXI_RECHARGE,6M,Get 15 days recharge" is a name, a time and what the customer gets. */
function offer_words(desc: string): Omit<PlanOfferItem, 'rs'> {
  // The example gives the name FLEXI_RECHARGE, the months 6 and the rest as text, so the validity
  // reads "6 Months". The s flag lets the text run over several lines.
  const parts = /^([\w ]+),\s*(\d+)M\s*,\s*(.+)$/s.exec(desc);
  if (parts) {
    const [, name = '', months, text = ''] = parts;
    return { plan_name: title(name), desc: text.trim(), validity: dth_months(Number(months)) };
  }
  // A bare code such as "FLEXI_RECHARGE" becomes the name, with underscores turned into spaces.
  // Other wording, an empty one included, is kept unchanged as the description.
  if (/^[A-Z_ ]+$/.test(desc)) return { plan_name: title(desc), desc: '', validity: '' };
  return { plan_name: '', desc, validity: '' };
}

/** What the customer's account shows; fields that the operator leaves empty are missing. */
export type DthInfo = Record<string, string>;

/** A shop types the customer's id or his registered mobile number; the first that works answers. */
export async function plan_dth_info(number: string, operator: string): Promise<DthInfo> {
  const by_id = () => dth_info_v2(operator, 'dth_info', { vc_number: number });
  const by_mobile = () => dth_info_v2(operator, 'dth_info_mobile', { mobile_number: number });
  // What looks like a mobile number may still be a customer id, so the id is the second try.
  // Anything else is asked for as an id alone.
  return is_mobile(number) ? either(by_mobile, by_id) : by_id();
}

const CUSTOMER_INFO = 'DTH customer info';

async function dth_info_v2(
  operator: string,
  path: string,
  customer: Record<string, string>,
): Promise<DthInfo> {
  const operator_code = own(DTH_MPLAN_CODES, operator);
  if (!operator_code)
    throw new ApiException('Customer info is not available for this operator.', 'NOT_FOUND');
  const record = dth_norm(dth_record(await mplan_v2(CUSTOMER_INFO, path, { ...customer, operator_code })));
  // When the answer carries no id, the vc_number that was asked for stands in. A look-up by mobile
  // number has none to offer, so the field stays empty there.
  const info = filled({
    customer_name: capitalised(dth_pick(record, 'customername')),
    customer_id: dth_pick(record, 'custid', 'vc', 'vcnumber') || (customer.vc_number ?? ''),
    status: capitalised(dth_pick(record, 'status')),
    plan: dth_pick(record, 'planname', 'plan'),
    monthly: dth_pick(record, 'monthlyrecharge', 'monthly'),
    balance: dth_pick(record, 'balance'),
    next_recharge_date: dth_pick(record, 'nextrechargedate'),
    last_recharge_date: dth_pick(record, 'lastrechargedate'),
    last_recharge_amount: dth_pick(record, 'lastrechargeamount'),
  });
  // The id may be just our own question echoed back, so it proves little. Without a name, an id
  // and a status make two fields and count as no customer; a balance besides makes three and
  // passes.
  if (!info.customer_name && Object.keys(info).length < 3)
    throw new ApiException(`${CUSTOMER_INFO}: no customer found for this number.`, 'NOT_FOUND');
  return info;
}

/** Sends a fresh signal to the customer's box, or at least tells how his account stands. */
export async function plan_dth_refresh(number: string, operator: string): Promise<Record<string, string>> {
  // A failure here is treated like a refusal: both give an empty record, and the account look-up
  // below takes over. Errors from that second look-up do reach the caller.
  const refreshed = await refresh(number, operator).catch(() => ({}));
  if (Object.keys(refreshed).length > 0) return refreshed;
  const {
    customer_name = '',
    status = '',
    balance,
    next_recharge_date,
  } = await plan_dth_info(number, operator);
  const known = [
    balance && `Balance Rs.${balance}`,
    next_recharge_date && `next recharge ${next_recharge_date}`,
  ].filter(Boolean);
  // A balance of 250 and no date reads "Balance Rs.250." With a date alone the sentence would
  // begin with "next recharge", hence the capital put on the joined text.
  const desc =
    known.length > 0 ? `${first_capital(known.join(', '))}.` : 'Details refreshed from the provider.';
  return filled({ customer_name, status, desc });
}

async function refresh(number: string, operator: string): Promise<Record<string, string>> {
  const known = own(DTH_NAMES, operator);
  const apikey = await mplan_dth_key();
  // Returns nothing instead of throwing, so a missing name or key leads to the account look-up.
  if (!known || !apikey) return {};
  const query = { apikey, offer: 'roffer', tel: number, operator: known.name };
  const answer = provider_json('DTH status check', await ask_mplan('/api/Dthheavy.php', query));
  // A refusal comes in the same form, with its reason where the customer's news would be.
  if (!is_record(answer) || String(answer.status) === '0') return {};
  const record = dth_norm(dth_record(answer.records));
  // Lower case first, so "Active", "TRUE" and "1" all become "Active". Any other word becomes
  // "DeActive", while an empty status stays empty and is not taken for an inactive one.
  const status = dth_pick(record, 'status').toLowerCase();
  return filled({
    customer_name: capitalised(dth_pick(record, 'customername')),
    status: status && (['1', 'active', 'true'].includes(status) ? 'Active' : 'DeActive'),
    desc: first_capital(dth_pick(record, 'desc', 'msg', 'message').toLowerCase()),
  });
}
