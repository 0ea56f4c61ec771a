/*
 * Fetches an operator's DTH plans and brings two provider formats to the same item form. The newer
 * list is read by language, kind, plan and price; the older one is flat and may hold one price or
 * several per plan. Both throw when no item is left, which is what lets the older list step in for
 * the newer. Items without a price above zero are dropped on either path.
 */
import { ApiException } from '../frame/answer.ts';
import { is_record, own } from '../frame/json.ts';
import { capitalised } from '../frame/text.ts';
import { DTH_MPLAN_CODES, DTH_NAMES } from './dth-codes.ts';
import { ask_mplan, mplan_dth_key, mplan_v2 } from './mplan.ts';
import { either, type Fields, provider_json } from './provider-json.ts';

export type PlanOfferItem = { rs: string; plan_name: string; desc: string; validity?: string };

/** The newer list comes in groups by language, the older one flat. */
type DthPlans = Record<string, PlanOfferItem[]> | PlanOfferItem[];

const WHAT = 'DTH plans';

const none = () =>
  new ApiException(`${WHAT}: the provider returned no plans for this operator.`, 'NOT_FOUND');

/** An operator's plans. The older list stands in for the newer. */
export const plan_dth_plans = (operator: string): Promise<DthPlans> =>
  either<DthPlans>(
    () => dth_plans_v2(operator),
    () => dth_plans_v1(operator),
  );

/** "300.00" reads "300", "299.50" reads "299.5"; 0 stands for a period that is not sold. */
const price = (value: unknown): string => {
  // Signs other than digits and dots go first, so "1,250.00" reads "1250". Text that is still no
  // number gives NaN, which fails the test below and ends as an empty string, the mark callers use
  // to drop the item.
  const number = Number(String(value ?? '').replace(/[^\d.]/g, ''));
  return number > 0 ? String(Number(number.toFixed(2))) : '';
};

/**
 * 1 reads "1 Month" and 6 reads "6 Months"; 0 and NaN both give an empty string.
 */
export const dth_months = (months: number): string =>
  months > 0 ? `${months} Month${months > 1 ? 's' : ''}` : '';

const list = (value: unknown): Fields[] => (Array.isArray(value) ? value.filter(is_record) : []);
const groups = (value: unknown) => Object.entries(is_record(value) ? value : {});

async function dth_plans_v2(operator: string): Promise<Record<string, PlanOfferItem[]>> {
  const operator_code = own(DTH_MPLAN_CODES, operator);
  if (!operator_code) throw new ApiException('This DTH operator has no plan list.', 'NOT_FOUND');
  const records = await mplan_v2(WHAT, 'dthplans', { operator_code });
  const found: Record<string, PlanOfferItem[]> = {};
  for (const [language, kinds] of groups(records))
    for (const [kind, plans] of groups(kinds)) {
      const items = list(plans).flatMap(plan_items);
      // Under "Hindi", the kind "addon" goes to "Hindi Add-on" and every other kind to "Hindi".
      // Several kinds can thus share a group, so items are appended and must not replace those
      // already there.
      const group = `${language.trim()}${kind.toUpperCase() === 'ADDON' ? ' Add-on' : ''}`;
      if (items.length > 0) found[group] = [...(found[group] ?? []), ...items];
    }
  if (Object.keys(found).length === 0) throw none();
  return found;
}

/** A plan is one item for each period in which it is sold. */
function plan_items({ name, picture_quality, languages, prices }: Fields): PlanOfferItem[] {
  const quality = String(picture_quality ?? '')
    .trim()
    .toUpperCase();
  const desc = [quality, Array.isArray(languages) ? languages.join(', ') : ''].filter(Boolean).join(' · ');
  // The price alone decides whether an item is kept. Months that cannot be read count as 0 and
  // leave the validity empty.
  return list(prices).flatMap(({ amount, validity_months }) => {
    const rs = price(amount);
    const validity = dth_months(Number(validity_months) || 0);
    return rs ? [{ rs, plan_name: String(name ?? ''), desc, validity }] : [];
  });
}

async function dth_plans_v1(operator: string): Promise<PlanOfferItem[]> {
  const known = own(DTH_NAMES, operator);
  const apikey = await mplan_dth_key();
  if (!known || !apikey) throw new ApiException('The DTH plan key is not set.', 'CONFIG');
  const result = await ask_mplan('/api/dthplans.php', { apikey, operator: known.label });
  // Its names come in any mixture of capitals.
  const answer = provider_json(WHAT, { ...result, body: result.body.toLowerCase() });
  const records = is_record(answer) ? answer.records : null;
  // The plans may be the records themselves or sit one level down under either key. Lowering the
  // body lowered its keys too, so keys must be written in small letters from here on, in
  // older_items as well.
  const plans = is_record(records) ? (records.plan ?? records.plans) : records;
  const items = list(plans).flatMap(older_items);
  if (items.length === 0) throw none();
  return items;
}

function older_items(plan: Fields): PlanOfferItem[] {
  // The values were lowered along with the keys, so names and descriptions are put in capitals for
  // an even look.
  const plan_name = String(plan.plan_name ?? plan.planname ?? plan.name ?? '').toUpperCase();
  const desc = String(plan.desc ?? plan.description ?? '').toUpperCase();
  const rates = plan.rs ?? plan.price ?? plan.amount;
  if (!is_record(rates)) {
    const rs = price(rates);
    return rs ? [{ rs, plan_name, desc }] : [];
  }
  // Here the keys are the periods: { "1 months": "300", "6 months": "0" } gives a single item at
  // "300", with its key as the validity.
  return Object.entries(rates).flatMap(([period, rate]) => {
    const rs = price(rate);
    return rs ? [{ rs, plan_name, desc, validity: capitalised(period) }] : [];
  });
}
