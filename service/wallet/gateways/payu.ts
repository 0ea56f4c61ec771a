/*
 * Prepares the signed form that begins a PayU payment and later asks PayU how that order ended.
 * Both directions use the same hash, a SHA-512 over the joined parts with the merchant's salt at
 * the end. The form is only returned here, not sent; the check is posted from here and its answer
 * turned into a verdict.
 */
import { createHash } from 'node:crypto';
import { type Paise, short_rupees } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { outside } from '../../frame/config.ts';
import { http_post_form } from '../../frame/http.ts';
import { text_in, value_in } from '../../frame/json.ts';
import { failed, PENDING, paid_less_fee, plain_return_url, setting, type TopUpCheck } from './gateway.ts';

export const PAYU_FORM = 'https://secure.payu.in';

async function hash(parts: string[]): Promise<string> {
  // The salt must stay last, and the order of the parts counts: the same values in another order
  // give another hash.
  const salted = [...parts, await setting('payu_merchant_salt')];
  return createHash('sha512').update(salted.join('|')).digest('hex');
}

/** The hash joins its parts with this sign: within one it would move the amount into another. */
const one_part = (text: string): string => text.replaceAll('|', ' ');

/** PayU hears of an order only from the member's browser, which posts these fields. */
export async function payu_order(payer: Account, txnid: string, amount: Paise) {
  // The hash takes these values in the order they are written, so a field added or moved here
  // changes it. The 11 values, five empty ones and the salt make 17 parts. Phone and address stay
  // outside the hash.
  const signed = {
    key: await setting('payu_merchant_key'),
    txnid,
    amount: short_rupees(amount),
    productinfo: 'Add Money',
    firstname: one_part(payer.owner_name ?? ''),
    email: one_part(payer.email_id ?? ''),
    udf1: '',
    udf2: '',
    udf3: '',
    udf4: '',
    udf5: '',
  };
  const back = plain_return_url();
  const fields = {
    ...signed,
    phone: payer.mobile_no ?? '',
    address1: String(payer.address ?? ''),
    hash: await hash([...Object.values(signed), '', '', '', '', '']),
    surl: back,
    furl: back,
    curl: back,
  };
  return { post_url: `${outside('payu_form', PAYU_FORM)}/_payment`, fields };
}

/** The amount is part of the hash, so what was paid is what was ordered. */
export async function payu_check(order_id: string, ordered: Paise): Promise<TopUpCheck> {
  const question = { key: await setting('payu_merchant_key'), command: 'verify_payment', var1: order_id };
  const answer = await http_post_form(
    `${outside('payu', 'https://info.payu.in')}/merchant/postservice?form=2`,
    {
      ...question,
      hash: await hash(Object.values(question)),
    },
  );
  // The first entry is taken whatever its key is; without any details there is none.
  const [entry] = Object.values(value_in(answer, 'transaction_details') ?? {});
  const said = (name: string) => text_in(entry, name);
  if (said('status') === 'failure' || said('status') === 'failed') return failed();
  // Both words are needed for a credit. Whatever is neither this nor a failure stays pending, so
  // it can be asked about again.
  if (said('status') !== 'success' || said('unmappedstatus') !== 'captured') return PENDING;
  return paid_less_fee(
    ordered,
    said('mode') === 'UPI' ? 'payu__upi_charges' : 'payu_charges',
    `Received from PayU - ${said('mode')} BankRRN:${said('bank_ref_num')}`,
  );
}
