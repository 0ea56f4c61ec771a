/*
 * Answers a partner's questions about operators, plans, offers and DTH customers without placing
 * an order. Most entries of `lookups` are made by `look_up`, which passes the throttle, the
 * service switch and the parameter check, in that order, before it asks. `operators` and
 * `operator_check` have their own bodies, because their `type` parameter chooses between mobile
 * and DTH.
 */
import type { Account } from '../../frame/account.ts';
import { bad_input } from '../../frame/errors.ts';
import { param, require_params } from '../../frame/input.ts';
import { require_service } from '../../frame/switches.ts';
import { operators_by_type } from '../../money/operators.ts';
import { look_throttle, need_mobile } from '../../recharge/check.ts';
import { plan_dth_info, plan_dth_offers, plan_dth_refresh } from '../../recharge/dth-customer.ts';
import { plan_dth_plans } from '../../recharge/dth-plans.ts';
import { plan_detect_operator, plan_mobile_plans, plan_roffer } from '../../recharge/mobile-lookups.ts';
import { type Reply, reply, successfully } from '../reply.ts';

type Ask = (number: string, operator: string) => Promise<unknown>;

/**
 * The table of lookups is built once, when the module loads, and no request exists then. So
 * parameters are read inside functions that run per request; a `param` call outside them would
 * come too early.
 */
const look_up = (service: 'mobile' | 'dth', check: () => void, ask: Ask) => async (partner: Account) => {
  await look_throttle(partner);
  require_service(service);
  check();
  return successfully({ data: await ask(param('number'), param('operator')) });
};

/**
 * The number is checked for `plans` too, although that entry passes on only the operator and the
 * circle.
 */
const about_mobile = (ask: Ask) => look_up('mobile', () => need_mobile(param('number')), ask);
const about_dth = (needed: string[], ask: Ask) => look_up('dth', () => require_params(...needed), ask);

export const lookups = {
  async operators(): Promise<Reply> {
    // A missing type means MOBILE, and small letters are accepted.
    const type = (param('type') || 'MOBILE').toUpperCase();
    if (type !== 'MOBILE' && type !== 'DTH') throw bad_input('type must be MOBILE or DTH.');
    // Copies three named fields, so that other columns of an operator do not reach the partner.
    const operators = (await operators_by_type(type)).map(
      ({ operator_id, operator_name, operator_type }) => ({
        operator_id,
        operator_name,
        operator_type,
      }),
    );
    return successfully({ operators });
  },

  async operator_check(partner: Account): Promise<Reply> {
    await look_throttle(partner);
    const [number, is_dth] = [param('number'), param('type').toUpperCase() === 'DTH'];
    // Here a type other than DTH counts as mobile, while `operators` refuses an unknown one.
    if (!is_dth) need_mobile(number);
    else if (!number || number.length > 30) throw bad_input('number is required.');
    require_service(is_dth ? 'dth' : 'mobile');
    const data = await plan_detect_operator(number, is_dth ? 'DTH' : 'MOBILE');
    // An unknown operator is a Failed reply and not an exception, so `data` still goes along.
    return data.operator ? successfully({ data }) : reply('Failed', 'Operator not found', { data });
  },

  plans: about_mobile((_, operator) => plan_mobile_plans(operator, param('circle_code'))),
  roffer: about_mobile(plan_roffer),
  dth_plans: about_dth(['operator'], (_, operator) => plan_dth_plans(operator)),
  dth_offers: about_dth(['number', 'operator'], plan_dth_offers),
  dth_info: about_dth(['number', 'operator'], plan_dth_info),
  dth_refresh: about_dth(['number', 'operator'], plan_dth_refresh),
};
