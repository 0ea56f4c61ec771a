import { ALL_INDIA_CIRCLE, PLAN_OPERATOR_CODES } from '../../contract/plan-service.ts';
import { fetch_value } from '../database/sql.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { decoded } from '../frame/http.ts';
import { is_record, own } from '../frame/json.ts';
import { ask_planapi, PLANAPI } from './planapi.ts';
import { type Fields, is_numeric, provider_json } from './provider-json.ts';

/** Our operator's number, or an empty text when nobody knows. */
export type DetectedOperator = { operator: string; circle: string; circle_code: string };

const DTH_PLANAPI_CODES: Record<string, string> = { 7: '24', 8: '25', 9: '27', 10: '28', 11: '29' };

const BY_NAME: Record<string, string> = {
  airtel: '1',
  idea: '2',
  vi: '2',
  vodafone: '3',
  jio: '4',
  'reliance jio infocomm limited': '4',
  bsnl: '5',
  'bsnl gsm': '5',
  'bsnl cdma': '5',
  airteldth: '7',
  dishtv: '8',
  sundirect: '9',
  tatasky: '10',
  videocon: '11',
};

const BY_CODE: Record<string, string> = { 2: '1', 6: '2', 23: '3', 11: '4', 4: '5', 5: '6' };

/** An answer as an object; whatever else came counts as none. */
async function answer_to(...question: Parameters<typeof ask_planapi>): Promise<Fields> {
  const result = await ask_planapi(...question);
  const answer = result && decoded(result);
  return is_record(answer) ? answer : {};
}

const DEEPEST = 7;

/** Finds a value by a part of its name, on the upper levels first: the service moves its fields about. */
function plan_find_field(node: unknown, needle: string, skip = '', level = 1): string {
  if (typeof node !== 'object' || node === null || level > DEEPEST) return '';
  const entries = Object.entries(node);
  for (const [name, value] of entries) {
    const letters = name.replace(/[^a-z]/gi, '').toLowerCase();
    if (!letters.includes(needle) || (skip && letters.includes(skip))) continue;
    const text = typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';
    if (!['', 'null', '0'].includes(text.toLowerCase())) return text;
  }
  for (const [, value] of entries) {
    const found = plan_find_field(value, needle, skip, level + 1);
    if (found) return found;
  }
  return '';
}

const UNKNOWN: DetectedOperator = { operator: '', circle: '', circle_code: '' };

/** Whose customer a number is. It never fails: the shop can choose the operator itself. */
export const plan_detect_operator = (number: string, type: 'MOBILE' | 'DTH'): Promise<DetectedOperator> =>
  type === 'DTH' ? plan_detect_dth(number).catch(() => UNKNOWN) : detect_mobile(number);

async function detect_mobile(number: string): Promise<DetectedOperator> {
  const answer = await answer_to('OperatorFetchNew', { Mobileno: number });
  const name = typeof answer.Operator === 'string' ? answer.Operator.trim().toLowerCase() : '';
  return {
    operator: own(BY_NAME, name) ?? own(BY_CODE, plan_find_field(answer, 'opcode')) ?? '',
    circle: plan_find_field(answer, 'circle', 'code').toLowerCase(),
    circle_code: plan_find_field(answer, 'circlecode'),
  };
}

async function plan_detect_dth(number: string): Promise<DetectedOperator> {
  const result = await ask_planapi('DthOperatorFetch', { dth_number: number });
  if (!result) return UNKNOWN;
  const fields = new Map(
    Object.entries(provider_json('DTH operator check', result)).map(([name, value]) => [
      name.toLowerCase(),
      String(value ?? '').trim(),
    ]),
  );
  const code = fields.get('dthopcode');
  if (fields.get('status') !== '1' || !code) return UNKNOWN;
  const known = Object.entries(DTH_PLANAPI_CODES).find(([, theirs]) => theirs === code)?.[0];
  return { ...UNKNOWN, operator: known ?? (await operator_by_code(code)) };
}

/** A code that the administrator entered for one of our operators. */
const operator_by_code = async (code: string): Promise<string> =>
  (await fetch_value<string>(
    `SELECT o.operator_id FROM api_operator c JOIN operator_code o ON o.operator_name = c.operator_name
     WHERE c.api_id = ? AND c.operator_id = ? AND o.operator_type = 'DTH' AND o.is_active = '1' LIMIT 1`,
    [PLANAPI, code],
  )) ?? '';

export const circle_or_usual = (circle: string): string =>
  /^\d{1,3}$/.test(circle) ? circle : ALL_INDIA_CIRCLE;

/** The operator's plans in a circle, as the service groups them. */
export async function plan_mobile_plans(operator: string, circle: string): Promise<unknown> {
  const operatorcode = own(PLAN_OPERATOR_CODES, operator);
  if (!operatorcode) throw bad_input('Invalid operator');
  const { RDATA } = await answer_to('MobileRechargePlan', { cricle: circle_or_usual(circle), operatorcode });
  if (!RDATA) throw new ApiException('Plans are not available right now.', 'NO_PLANS');
  return RDATA;
}

/** Offers that the operator makes to this one number; none when the service has nothing to say. */
export async function plan_roffer(
  number: string,
  operator: string,
): Promise<Array<{ rs: string; desc: string }>> {
  const operator_code = own(PLAN_OPERATOR_CODES, operator);
  if (!operator_code) return [];
  const { STATUS, RDATA } = await answer_to('RofferCheck', { operator_code, mobile_no: number });
  if (Number(STATUS) !== 1 || !Array.isArray(RDATA)) return [];
  return RDATA.filter((offer) => is_record(offer) && is_numeric(offer.price)).map(({ price, ofrtext }) => ({
    rs: String(price),
    // The service's texts name its own city where the number belongs.
    desc: String(ofrtext ?? '')
      .replace(/kolkata/gi, number)
      .toUpperCase(),
  }));
}
