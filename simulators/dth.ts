import { CUSTOMERS, DTH_PACKS, type Pack } from './dth-packs.ts';
import { type Answer, json, type Visit } from './visit.ts';

type Fields = Record<string, string>;

const DAY_MS = 86_400_000;

const refuse = (msg: string) => json({ status: 0, records: [{ msg }] });

const day = (from_now: number) =>
  new Date(Date.now() + from_now * DAY_MS).toISOString().slice(0, 10).split('-').reverse().join('-');

/** Longer periods are a little cheaper; a price of 0 stands for a period that is not sold. */
const prices = ({ monthly, kind }: Pack) => [
  { validity_months: 1, amount: monthly.toFixed(2) },
  { validity_months: 3, amount: kind === 'ADDON' ? '0' : (monthly * 3).toFixed(2) },
  { validity_months: 6, amount: kind === 'ADDON' ? '0' : (monthly * 5.9).toFixed(2) },
  { validity_months: 12, amount: kind === 'ADDON' ? '0' : (monthly * 11.5).toFixed(2) },
];

const plan = (pack: Pack) => ({
  name: pack.name,
  picture_quality: pack.quality,
  languages: [pack.language],
  prices: prices(pack),
});

const group = <T>(packs: readonly Pack[], by: 'language' | 'kind', write: (packs: Pack[]) => T) =>
  Object.fromEntries(
    [...Map.groupBy(packs, (pack) => pack[by])].map(([name, group]) => [name, write(group)]),
  );

function plans({ operator_code = '' }: Fields) {
  const packs = DTH_PACKS[operator_code];
  if (!packs) return refuse('Invalid operator code');
  const records = group(packs, 'language', (of_language) =>
    group(of_language, 'kind', (of_kind) => of_kind.map(plan)),
  );
  return json({ status: 1, records });
}

/** Customers whose id ends in 0 have no offer. */
function offers({ vc_number = '', operator_code = '' }: Fields) {
  const pack = DTH_PACKS[operator_code]?.[0];
  if (!pack) return refuse('Invalid operator code');
  if (vc_number.endsWith('0')) return json({ status: 1, records: [] });
  const records = [
    { rs: String(Math.round(pack.monthly)), desc: 'MONTHLY_RECHARGE' },
    { rs: String(Math.round(pack.monthly * 6)), desc: 'FLEXI_RECHARGE,6M,Get 15 days recharge' },
    { rs: String(Math.round(pack.monthly * 12)), desc: 'ANNUAL_RECHARGE,12M,Get 1 month recharge' },
  ];
  return json({ status: 1, records });
}

function customer(number: string, operator_code = '') {
  const packs = DTH_PACKS[operator_code];
  if (!packs || !/^\d{6,20}$/.test(number) || number.endsWith('00')) return refuse('Customer not found');
  const digit = Number(number.at(-1));
  const pack = packs[digit % packs.length]!;
  const record = {
    'Customer Name': CUSTOMERS[digit],
    VC: /^[6-9]\d{9}$/.test(number) ? `30${number.slice(2)}` : number,
    Status: digit === 9 ? 'DEACTIVE' : 'ACTIVE',
    'Plan Name': pack.name,
    'Monthly Recharge': pack.monthly.toFixed(2),
    Balance: (digit * 21.35).toFixed(2),
    'Next Recharge Date': day(digit * 3),
    'Last Recharge Date': digit === 0 ? 'N/A' : day(digit * 3 - 30),
    'Last Recharge Amount': String(Math.round(pack.monthly)),
  };
  return json({ status: 1, records: [record] });
}

/** The codes that the older addresses use in place of numbers. */
const OLDER_NAMES = new Map([
  ['airteldth', '24'],
  ['dishtv', '6'],
  ['sundirect', '12'],
  ['tatasky', '7'],
  ['videocon', '11'],
]);

const older_code = (operator = '') => OLDER_NAMES.get(operator.toLowerCase().replaceAll(' ', '')) ?? '';

function older_plans({ operator }: Fields) {
  const packs = DTH_PACKS[older_code(operator)];
  if (!packs) return refuse('Invalid operator');
  const Plan = packs.map(({ name, quality, language, monthly }) => ({
    plan_name: name,
    desc: `${quality} ${language}`,
    rs: { '1 MONTHS': monthly.toFixed(0), '6 MONTHS': (monthly * 5.9).toFixed(0), '12 MONTHS': '' },
  }));
  return json({ status: 1, records: { Plan } });
}

function status_check({ tel = '', operator }: Fields) {
  if (!older_code(operator) || !/^\d{6,20}$/.test(tel)) return refuse('Customer not found');
  const digit = Number(tel.at(-1));
  const record = {
    customerName: CUSTOMERS[digit],
    status: digit === 9 ? 0 : 1,
    desc: digit === 9 ? 'THE ACCOUNT IS SWITCHED OFF, PLEASE RECHARGE' : 'REFRESH SENT TO THE BOX',
  };
  return json({ status: 1, tel, records: record });
}

const LOOK_UPS = new Map<string, (fields: Fields) => Answer>([
  ['apiv2/dthplans', plans],
  ['apiv2/dth_offer', offers],
  ['apiv2/dth_info', (fields) => customer(fields.vc_number ?? '', fields.operator_code)],
  ['apiv2/dth_info_mobile', (fields) => customer(fields.mobile_number ?? '', fields.operator_code)],
  ['api/dthplans.php', older_plans],
  ['api/Dthheavy.php', status_check],
]);

/** The look-up service for DTH plans, offers and customers. */
export function mplan({ path, fields, choice }: Visit): Answer {
  const look_up = LOOK_UPS.get(path);
  if (!look_up) return json({ status: 0, message: 'No such address' }, 404);
  if (!fields.apikey) return refuse('Invalid API key');
  return choice === 'refused' ? refuse('Service not available') : look_up(fields);
}
