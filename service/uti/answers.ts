import type { ErrorCode } from '../../contract/answer.ts';
import { company_reason } from '../frame/company-words.ts';
import { ApiException } from '../frame/errors.ts';
import { text_in } from '../frame/json.ts';
import { request } from '../frame/request.ts';
import type { RechpayAnswer } from '../pan/rechpay.ts';

/** The remark of an order that the provider may or may not have. The office ends it; tokens are refunded after a day. */
export const NO_ANSWER = 'Provider did not answer - check before refund';

/** The office reads what is wrong with our account there. */
export function refusal_of(answer: RechpayAnswer, usual: string, code: ErrorCode): ApiException {
  const said = text_in(answer, 'message');
  return new ApiException((request().module === 'admin' ? said : company_reason(said)) || usual, code);
}

/** A page that a browser may be sent to; empty for anything else, such as a script. */
export function page_in(answer: RechpayAnswer, path: string): string {
  const address = text_in(answer, path).trim();
  return /^https?:\/\//i.test(address) ? address : '';
}
