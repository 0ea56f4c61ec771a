/*
 * Turns an errand into one HTTP call by filling the provider's templates, sends it, and reads the
 * reply into a ProviderResult. Whatever stops the order before send_request ends in not_sent.
 * After that the provider may already have bought, so a reply without a readable status stays
 * Pending instead of failing. Amounts are in paise throughout.
 */
import { short_rupees } from '../../contract/money.ts';
import { gave_up } from '../frame/http.ts';
import { cut } from '../frame/text.ts';
import { parse_provider_body, state_of, text_at } from './answers.ts';
import { log_exchange } from './order-log.ts';
import { type Errand, NO_MESSAGE, type Provider, type ProviderResult } from './providers.ts';
import { credentials, send_request, type Values, write_request } from './templates.ts';
import { WAITS } from './times.ts';
import { not_sent, unanswered } from './unanswered.ts';

/**
 * Credentials come first, so an errand's value wins where names coincide. An amount of 19850 gives
 * 199 as AMOUNT_INT, which is why would_round is asked before these values are used.
 */
const errand_values = (errand: Errand, provider: Provider): Values => ({
  ...credentials(provider),
  ORDER_ID: errand.order_id,
  REQ_ID: errand.order_id,
  NUMBER: errand.number,
  AMOUNT: short_rupees(errand.amount),
  AMOUNT_INT: String(Math.round(errand.amount / 100)),
  PROVIDER_CODE: errand.code,
  OPERATOR: errand.operator_id,
  OPTIONAL1: errand.optional?.[0] ?? '',
  OPTIONAL2: errand.optional?.[1] ?? '',
  OPTIONAL3: errand.optional?.[2] ?? '',
  OPTIONAL4: errand.optional?.[3] ?? '',
  BILL: errand.bill ?? '',
  APIREF_ID: '',
});

/** At a provider of whole rupees 198.50 would buy what costs 199. The paise that a bill names are the biller's affair. */
const would_round = ({ amount, as_billed }: Errand, { api_url, headers, payload }: Provider): boolean =>
  !as_billed &&
  amount % 100 !== 0 &&
  [api_url, headers, payload].some((text) => text.includes('{AMOUNT_INT}'));

/** Buys with one call written from the provider's templates. Only a clear word of refusal is a failure. */
export async function templated_recharge(errand: Errand, provider: Provider): Promise<ProviderResult> {
  const { order_id } = errand;
  // For replies that tell nothing usable: our own order id stands in as txnid and opid stays
  // empty.
  const answered = (status: ProviderResult['status'], message: string): ProviderResult => ({
    status,
    message,
    opid: '',
    txnid: order_id,
  });
  // Has to come before the call is written and sent, while refusing still costs nothing.
  if (would_round(errand, provider))
    return not_sent(
      order_id,
      provider,
      errand.bill
        ? 'Only whole rupees or the whole bill can be paid.'
        : 'Only whole rupees can be recharged.',
    );
  const call = write_request(
    {
      method: provider.api_method,
      address: provider.api_url,
      headers: provider.headers,
      payload: provider.payload,
    },
    errand_values(errand, provider),
  );
  // A line break inside a header value would begin another header, so such a call is not sent at
  // all.
  if (!call) return not_sent(order_id, provider, 'Recharge Failed', 'a header would have a line break');

  const reply = await send_request(call, provider, WAITS.answer);
  if (reply.error) return unanswered(order_id, provider, reply);
  const { body } = reply;
  const data = parse_provider_body(provider.api_format, body);
  // An unreadable reply does not prove that nothing was bought.
  if (Object.keys(data).length === 0) return answered('Pending', 'Invalid or empty API response');
  const word = text_at(data, provider.status_value).trim();
  if (!word) return answered('Pending', 'Status not found in response');

  // The provider's own reference is cut to 100 characters; if it gave none, the order id keeps
  // txnid from being empty.
  const txnid = cut(text_at(data, provider.apiref_id_value), 100) || order_id;
  // The log gets the call as it is in shown, not the one that was sent.
  const { address, body: payload } = call.shown;
  const sent = call.body === null ? address : `${address}\nPayload: ${payload}`;
  await log_exchange(order_id, {
    provider,
    what: 'Recharge',
    sent,
    came: body,
    txn_id: txnid,
    outcome: 'answered',
  });
  // Even a clear Failed is held at Pending when gave_up applies to the reply, so the word alone
  // does not fail the order.
  const status = state_of(provider, word);
  return {
    status: status === 'Failed' && gave_up(reply) ? 'Pending' : status,
    message: text_at(data, provider.remark_value) || NO_MESSAGE,
    opid: cut(text_at(data, provider.operator_id_value), 100),
    txnid,
  };
}
