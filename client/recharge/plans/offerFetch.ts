import { ALL_INDIA_CIRCLE, PLAN_OPERATOR_CODES } from '../../../contract/plan-service.ts';
import { callApi, callApiCached } from '../../frame/api.ts';
import { figureIn } from '../kinds.ts';

// Plans and offers come from several services in several shapes. Here they become one.

/** `rs` is the price: digits, and a point where there are paise. */
export type PlanOfferItem = { rs: string; title: string; desc: string; validity: string };

export type PlanOfferGroup = { name: string; list: PlanOfferItem[] };

const PLANS_KEPT_MS = 600_000;

type Fields = Record<string, unknown>;

const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null;
const words = (...values: unknown[]) => String(values.find((value) => value != null) ?? '');

const itemOf = (record: Fields): PlanOfferItem => ({
  rs: figureIn(words(record.rs, record.amount, record.price)),
  title: words(record.plan_name || record.planname),
  desc: words(record.desc || record.description || record.Description),
  validity: words(record.validity || record.Validity),
});

function groupOf(name: string, records: unknown): PlanOfferGroup[] {
  const list = (isObject(records) ? Object.values(records) : [])
    .filter(isObject)
    .map(itemOf)
    .filter(({ rs }) => rs !== '');
  return list.length > 0 ? [{ name, list }] : [];
}

/** A list becomes one group under the fallback name, an object a group for each key. Empty ones are left out. */
export function normalizePlanOffers(answer: unknown, fallbackName: string): PlanOfferGroup[] {
  if (!isObject(answer)) return [];
  if (Array.isArray(answer)) return groupOf(fallbackName, answer);
  return Object.entries(answer).flatMap(([name, records]) => groupOf(name, records));
}

export const countItems = (groups: readonly PlanOfferGroup[]) =>
  groups.reduce((sum, { list }) => sum + list.length, 0);

const MOST_CHIPS = 4;

/** The benefits in a plan's text that customers ask for. */
export function planBenefitChips({ title, desc }: Pick<PlanOfferItem, 'title' | 'desc'>): string[] {
  const text = `${title} ${desc}`;
  const channels = /(\d{2,4}) ?\+? ?(?:channels?|ch)\b/i.exec(text);
  const quality = /\bHD\b/.exec(text) ?? /\bSD\b/.exec(text);
  const data = /(\d+(?:\.\d+)?)\s?(GB|MB)\b(\s*\/\s*day| per day)?/i.exec(text);
  const unlimitedCalls = /unlimited\s+(?:voice\s+)?call|unlimited\s+voice|calls?\s*:\s*unlimited/i.test(text);
  return [
    channels && `${channels[1]} channels`,
    quality?.[0],
    data
      ? `${data[1]} ${data[2]!.toUpperCase()}${data[3] ? '/day' : ''}`
      : /data\s*:\s*unlimited/i.test(text) && 'Unlimited data',
    unlimitedCalls && 'Unlimited calls',
    /sms/i.test(text) && 'SMS',
  ]
    .filter((chip) => typeof chip === 'string')
    .slice(0, MOST_CHIPS);
}

const NO_OFFER = 'No special offer for this number right now.';

/** What the operator offers to this one number. Fails with a text for the person when that is nothing. */
export async function fetchROffers(number: string, operator: string): Promise<PlanOfferGroup[]> {
  const operator_code = PLAN_OPERATOR_CODES[operator];
  const question = { path: '/api/Mobile/RofferCheck', operator_code, mobile_no: number, _quiet: true };
  const answer = operator_code ? await callApi('offers', 'planapi', question).catch(() => null) : null;
  const { STATUS, RDATA } = isObject(answer) ? answer : {};
  const records = Number(STATUS) === 1 && Array.isArray(RDATA) ? RDATA.filter(isObject) : [];
  const offers = records
    .filter(({ price }) => /^\d+(\.\d+)?$/.test(words(price).trim()))
    .map(({ price, ofrtext }) => ({
      rs: words(price).trim(),
      // The service's texts name its own city where the number belongs.
      desc: words(ofrtext)
        .replace(/kolkata/gi, number)
        .toUpperCase(),
    }));
  if (offers.length === 0) throw new Error(NO_OFFER);
  return normalizePlanOffers(offers, 'Offers');
}

export const NO_PLANS = 'Plans are not available right now.';

/** An operator's plans in a circle. `forced` asks again in place of using an answer of the last minutes. */
export async function fetchMobilePlans(
  operator: string,
  forced: boolean,
  circleCode: string,
): Promise<PlanOfferGroup[]> {
  const operatorcode = PLAN_OPERATOR_CODES[operator];
  if (!operatorcode) throw new Error('Invalid operator');
  // The service spells the circle so.
  const question = {
    path: '/api/Mobile/MobileRechargePlan',
    operatorcode,
    cricle: circleCode || ALL_INDIA_CIRCLE,
    _quiet: true,
  };
  const answer = await (forced
    ? callApi('offers', 'planapi', question)
    : callApiCached('offers', 'planapi', question, PLANS_KEPT_MS));
  const { RDATA } = isObject(answer) ? answer : {};
  if (!RDATA) throw new Error(NO_PLANS);
  return normalizePlanOffers(RDATA, 'Plans');
}

export const NO_DTH_PLANS = 'No plans were returned for this operator.';

type DthCustomer = { number: string; operator: string };

/** A DTH operator's plans. `forced` asks again in place of using an answer of the last minutes. */
export const fetchDthPlans = async (customer: DthCustomer, forced = false): Promise<PlanOfferGroup[]> =>
  normalizePlanOffers(
    await callApiCached('recharge', 'dth_plans', customer, forced ? 0 : PLANS_KEPT_MS),
    'Plans',
  );

/** What a DTH operator offers to one customer. */
export const fetchDthOffers = async (customer: DthCustomer): Promise<PlanOfferGroup[]> =>
  normalizePlanOffers(await callApi('recharge', 'dth_offers', customer), 'Offers');
