/*
 * Opens a PhonePe payment page for an order and later asks for the state of that order. Both
 * requests are signed by the same header, over the text that each of them sends or asks for.
 * Unlike the PayU check, this one credits the amount that the gateway reports, not one handed in
 * by the caller.
 */
import { createHash } from 'node:crypto';
import type { Paise } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { outside } from '../../frame/config.ts';
import { http_get_json, http_post_json } from '../../frame/http.ts';
import { text_in, write_json } from '../../frame/json.ts';
import {
  failed,
  PENDING,
  paid,
  paid_less_fee,
  paise_in,
  payment_page,
  plain_return_url,
  says_yes,
  setting,
  type TopUpCheck,
} from './gateway.ts';

/**
 * The prefix is added only here, because the signature covers the path without it.
 */
const address = (path: string) => `${outside('phonepe', 'https://api.phonepe.com')}/apis/hermes${path}`;

async function verify_header(text: string): Promise<string> {
  const salted = text + (await setting('phonepe_apikey'));
  return `X-VERIFY: ${createHash('sha256').update(salted).digest('hex')}###1`;
}

export async function phonepe_order(payer: Account, order_id: string, amount: Paise) {
  const payload = {
    merchantId: await setting('phonepe_mid'),
    merchantTransactionId: order_id,
    merchantUserId: payer.username,
    amount,
    redirectUrl: plain_return_url(),
    callbackUrl: plain_return_url(),
    mobileNumber: payer.mobile_no ?? '',
    paymentInstrument: { type: 'PAY_PAGE' },
  };
  // The signature is made over this encoded text followed by the path, so exactly the same string
  // must be sent as the request.
  const request = Buffer.from(write_json(payload)).toString('base64');
  const path = '/pg/v1/pay';
  const answer = await http_post_json(address(path), { request }, [await verify_header(request + path)]);
  const page = 'data.instrumentResponse.redirectInfo.url';
  return {
    pay_url: payment_page(answer, { gateway: 'PhonePe', yes: 'success', address: page, why: 'message' }),
  };
}

export async function phonepe_check(order_id: string): Promise<TopUpCheck> {
  const merchant = await setting('phonepe_mid');
  // One path serves both the signature and the address; encoding the id in only one of them would
  // make them differ.
  const path = `/pg/v1/status/${merchant}/${encodeURIComponent(order_id)}`;
  const headers = ['Content-Type: application/json', await verify_header(path), `X-MERCHANT-ID: ${merchant}`];
  const answer = await http_get_json(address(path), headers);
  const said = (name: string) => text_in(answer, `data.${name}`);
  // Comes before the test of the success flag, so that a failed payment is not left pending when
  // that flag is false too.
  if (said('state') === 'FAILED') return failed();
  if (!says_yes(answer, 'success') || said('state') !== 'COMPLETED' || said('responseCode') !== 'SUCCESS')
    return PENDING;
  // Already in paise: 50000 is 500 rupees. An amount that is not 1 to 13 digits becomes nothing,
  // and paid() makes that pending.
  const amount = paise_in(answer, 'data.amount');
  const instrument = said('paymentInstrument.type');
  const remark = `Received from Payment Gateway - ${instrument} ${said('transactionId')}`;
  // UPI is credited in full and brings the bank's number along; other instruments lose the
  // percentage set under phonepe_charges.
  return instrument === 'UPI'
    ? paid(amount, remark, said('paymentInstrument.utr'))
    : paid_less_fee(amount, 'phonepe_charges', remark);
}
