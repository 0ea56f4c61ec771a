import { maybe_paise, type Paise, paise } from '../../contract/money.ts';
import type { Account } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { throttle } from '../frame/limits.ts';
import { require_service } from '../frame/switches.ts';
import { GOOGLE_PLAY_OPERATOR, type Operator, operator_row } from '../money/operators.ts';
import { require_route } from '../routing/dispatch.ts';
import { type Price, price_of } from './price.ts';

/** A recharge that may be sold, with its price. */
export type ValidatedRecharge = Price & {
  number: string;
  amount: Paise;
  operator: Operator;
  /** The operator's type in capitals. */
  type: string;
};

export function need_mobile(number: string): void {
  if (!/^\d{10}$/.test(number)) throw bad_input('Enter a valid 10 digit mobile number.');
}

/** Every look-up costs money; the app and the partner API share one limit for an account. */
export const look_throttle = ({ id }: Pick<Account, 'id'>): Promise<void> => throttle(`rlook:${id}`, 120, 60);

/** What a DTH customer has on his card. A provider's template may put it anywhere, so nothing else passes. */
const DTH_NUMBER = /^[\w -]{1,30}$/;

const MOST = paise(100_000);

const invalid = () => bad_input('Invalid input');

/** An amount that can be recharged, read from rupees. */
export function face_value(rupees: string | number): Paise {
  const amount = maybe_paise(rupees);
  if (amount === null || amount <= 0 || amount > MOST) throw invalid();
  return amount;
}

/** Checks what somebody wants to buy, before he is asked for his PIN. */
export async function recharge_validate(
  user: Account,
  number: string,
  operator_id: string,
  rupees: string | number,
): Promise<ValidatedRecharge> {
  if (!operator_id) throw invalid();
  const amount = face_value(rupees);
  const operator = await operator_row(operator_id);
  if (operator?.is_active !== '1') throw new ApiException('Invalid Operator', 'BAD_OPERATOR');

  const type = operator.operator_type.toUpperCase();
  const is_google_play = operator.operator_id === GOOGLE_PLAY_OPERATOR;
  const service = is_google_play ? 'googleplay' : type === 'DTH' ? 'dth' : 'mobile';
  require_service(service);
  if (service === 'mobile' && type !== 'MOBILE')
    throw new ApiException('This operator is not available for recharge.', 'BAD_OPERATOR');
  if (service !== 'dth') need_mobile(number);
  else if (!DTH_NUMBER.test(number)) throw bad_input('Invalid Number');
  await require_route(operator);
  return { number, amount, operator, type, ...(await price_of(user, operator, amount)) };
}
