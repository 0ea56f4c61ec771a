/*
 * Answers which operators of a given type a shop may offer. The type is first looked up in a table
 * that refuses unknown types and names the switch to check. Then the rows are read and reduced to
 * their public fields plus a logo address.
 */
import { BILL_TYPES } from '../../contract/bills.ts';
import type { ServiceKey } from '../../contract/services.ts';
import { bad_input } from '../frame/answer.ts';
import { own } from '../frame/json.ts';
import { app_url } from '../frame/site.ts';
import { require_service } from '../frame/switches.ts';
import { GOOGLE_PLAY_OPERATOR, type Operator, operator_row, operators_by_type } from '../money/operators.ts';

/** The types that can be asked for, each with the switch that must be on. */
const SWITCHES: Record<string, ServiceKey | null> = {
  MOBILE: 'mobile',
  DTH: 'dth',
  GOOGLEPLAY: 'googleplay',
  ...Object.fromEntries(BILL_TYPES.map((type) => [type, null])),
};

const entry = ({ operator_id, operator_name, operator_type }: Operator) => ({
  operator_id,
  operator_name,
  operator_type,
  logo: `${app_url()}/operators/${encodeURIComponent(operator_name.toLowerCase())}.png`,
});

/** The operators that a shop can choose from. */
export async function offered_operators(type: string) {
  const service = own(SWITCHES, type);
  // A known type without a switch holds null, so only undefined means that the type is unknown.
  if (service === undefined) throw bad_input('Invalid operator type.');
  if (service) require_service(service);
  if (type !== 'GOOGLEPLAY') return (await operators_by_type(type)).map(entry);
  const google_play = await operator_row(GOOGLE_PLAY_OPERATOR);
  // Google Play has one row, and an absent or inactive one gives an empty list, not an error.
  return google_play?.is_active === '1' ? [entry(google_play)] : [];
}
