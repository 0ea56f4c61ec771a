/*
 * Answers look-ups about phone and DTH numbers, plans and offers from fixed tables. `planapi`
 * picks the function by path, checks that a member and a password are given, and only then hands
 * over the request's fields. Each function checks its own fields and builds its own answer,
 * because the field names differ from one look-up to the next.
 */
import { NUMBER_OFFERS, PLAN_BOOKS } from './mobile-plans.ts';
import { dth_series, mobile_series } from './numbers.ts';
import { type Answer, json, type Visit } from './visit.ts';

type Fields = Record<string, string>;

/**
 * Callers recognise a refusal by ERROR `1` in the body.
 */
const refuse = (MESSAGE: string) => json({ ERROR: '1', STATUS: '0', MESSAGE });

function detect_mobile({ Mobileno: number = '' }: Fields) {
  const found = mobile_series(number);
  if (!found) return refuse('Invalid mobile number');
  const { operator, code, circle, circle_code } = found;
  return json({
    ERROR: '0',
    STATUS: '1',
    Mobile: number,
    Operator: operator,
    OpCode: code,
    Circle: circle,
    CircleCode: circle_code,
    Message: 'Successfully',
  });
}

function mobile_plans({ operatorcode = '', cricle = '' }: Fields) {
  const book = PLAN_BOOKS[operatorcode];
  // The circle is only checked for its form, one to three digits: `12` passes, `1234` is refused.
  // It doesn't change the plans, which depend on the operator alone.
  if (!book || !/^\d{1,3}$/.test(cricle)) return refuse('Invalid operator or circle');
  // Rows are stored as price, validity, description, so the order of this destructuring matters.
  const groups = Object.entries(book).map(([group, rows]) => [
    group,
    rows.map(([rs, validity, desc]) => ({ rs, desc, validity })),
  ]);
  return json({
    ERROR: '0',
    STATUS: '1',
    RDATA: Object.fromEntries(groups),
    MESSAGE: 'Plan Successfully Checked',
  });
}

/** Numbers that end in 0 have no offer of their own. */
function number_offers({ operator_code = '', mobile_no = '' }: Fields) {
  if (!PLAN_BOOKS[operator_code]) return refuse('Invalid operator');
  if (mobile_no.endsWith('0')) return refuse('No offer available');
  const RDATA = NUMBER_OFFERS.map(([price, , ofrtext]) => ({
    price,
    ofrtext,
    commissionUnit: '',
    commissionAmount: '',
  }));
  return json({ ERROR: '0', STATUS: 1, MOBILENO: mobile_no, RDATA, MESSAGE: 'Offer Successfully Checked' });
}

function detect_dth({ dth_number = '' }: Fields) {
  const found = dth_series(dth_number);
  if (!found) return refuse('Operator not found');
  return json({
    ERROR: '0',
    STATUS: '1',
    DthName: found.operator,
    DthOpCode: found.code,
    MESSAGE: 'Successfully',
  });
}

const LOOK_UPS = new Map([
  ['api/Mobile/OperatorFetchNew', detect_mobile],
  ['api/Mobile/MobileRechargePlan', mobile_plans],
  ['api/Mobile/RofferCheck', number_offers],
  ['api/Mobile/DthOperatorFetch', detect_dth],
]);

/** The look-up service for mobile operators, plans and offers. */
export function planapi({ path, fields, choice }: Visit): Answer {
  const look_up = LOOK_UPS.get(path);
  if (!look_up) return json({ Message: 'No such address' }, 404);
  // Either of two names is accepted for the member and for the password; the second counts only
  // when the first is absent.
  const user = fields.ApiUserID ?? fields.apimember_id;
  const password = fields.ApiPassword ?? fields.api_password;
  if (!user || !password) return refuse('Invalid member or password');
  // A forced refusal comes last, so a wrong address or missing credentials still get their own
  // answers.
  return choice === 'refused' ? refuse('Service not available') : look_up(fields);
}
