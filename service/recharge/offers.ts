/*
 * Lets a signed-in user put one of two fixed questions to the plan service. The path he sends only
 * selects an entry of `QUESTIONS`, which checks the fields and builds the call.
 */
import { bad_input, out } from '../frame/answer.ts';
import type { Handler } from '../frame/endpoint.ts';
import { decoded } from '../frame/http.ts';
import { action, param } from '../frame/input.ts';
import { own } from '../frame/json.ts';
import { auth_user } from '../frame/session.ts';
import { require_service } from '../frame/switches.ts';
import { look_throttle } from './check.ts';
import { circle_or_usual } from './mobile-lookups.ts';
import { ask_planapi } from './planapi.ts';

type Question = Parameters<typeof ask_planapi>;

const invalid = () => bad_input('Invalid input.');

/**
 * Gives the field only if it matches the whole form, so each form needs both its anchors.
 */
function checked(name: string, form: RegExp): string {
  const value = param(name);
  if (!form.test(value)) throw invalid();
  return value;
}

/** What the app may ask, with only the fields that belong to it. */
const QUESTIONS: Record<string, () => Question> = {
  '/api/Mobile/RofferCheck': () => {
    const mobile_no = checked('mobile_no', /^\d{10}$/);
    return ['RofferCheck', { operator_code: checked('operator_code', /^\d{1,3}$/), mobile_no }];
  },
  '/api/Mobile/MobileRechargePlan': () => {
    const operatorcode = checked('operatorcode', /^\d{1,3}$/);
    return ['MobileRechargePlan', { cricle: circle_or_usual(param('cricle')), operatorcode }];
  },
};

/** Passes the app's question on to the plan service, with our login added. */
export const offers: Handler = async () => {
  require_service('mobile');
  if (action() !== 'planapi') throw bad_input('Unknown action.');
  const user = await auth_user();
  // Checked before the throttle, so a malformed question does not use up the user's look-ups.
  const question = own(QUESTIONS, param('path'))?.();
  if (!question) throw bad_input('Not allowed.');
  await look_throttle(user);
  const result = await ask_planapi(...question);
  // With no result, or one that decodes to null, the app still gets a success with an empty list.
  return out(true, 'Successfully', (result && decoded(result)) ?? []);
};
