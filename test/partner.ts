import { deployment } from '../service/frame/config.ts';
import { aadhaar_ending, VALID_PAN } from '../simulators/kyc.ts';
import { type Envelope, until, type World } from './world.ts';

type Fields = Record<string, unknown>;

/** A partner's answer with its HTTP status. */
export type PartnerAnswer = {
  status: string;
  message: string;
  http: number;
  [field: string]: Envelope['results'];
};

export const PARTNERS_PSA_ID = 'PANM-KAVRO9820010007';

/** What an order for this customer holds. Tokens: as many as his last two digits, or two for "00". */
export function order_fields(action: string, mobile: string): Fields | undefined {
  const applicant = { mobile, name: 'Mira  Kale', email: 'Mira@example.in', gender: 'f' };
  const fields: Record<string, Fields> = {
    recharge: { mobile, opt: '1', amount: 299 },
    nsdl_new: applicant,
    nsdl_correction: { ...applicant, mode: 'cesign' },
    find_pan: { name: 'Mira Kale', uid: `55${mobile}`, dob: '31/01/1990' },
    coupon_buy: { vle_id: PARTNERS_PSA_ID, qty: Number(mobile.slice(-2)) || 2 },
    psa_create: {
      ...{ vle_name: 'Mira Kale', vle_shop: 'Kale Stores', vle_mob: mobile, vle_email: 'mira@example.in' },
      ...{ vle_dist: 'Pune', vle_state: 'Maharashtra', vle_pin: '411030' },
      ...{ vle_uid: aadhaar_ending('00'), vle_pan: VALID_PAN },
    },
  };
  return fields[action];
}

/** The demo's partner at his own server. A test names another caller as a front server would. */
export function partner_api(world: World) {
  deployment().front_servers.push('127.0.0.1', '::1');
  const { api_key = '' } = world.accounts.apipartner;

  async function api(action: string, fields: Fields = {}, { key = api_key, from = '127.0.0.1' } = {}) {
    const response = await fetch(`${world.url}/portal_api/partner.php`, {
      method: 'POST',
      headers: {
        'x-api-key': key,
        'x-forwarded-proto': 'https',
        'x-forwarded-for': from,
        'content-type': 'application/json',
      },
      body: JSON.stringify({ action, ...fields }),
    });
    return { ...((await response.json()) as object), http: response.status } as PartnerAnswer;
  }

  let made = 0;
  /** The fields of a new order for a new customer, whose number ends so. */
  function order(action: string, ending = '00'): Fields & { orderid: string } {
    const orderid = `HIS-${++made + 1000}`;
    const mobile = `9871${made + 1000}${ending}`;
    return { orderid, ...order_fields(action, mobile) };
  }

  /** What reached his server about an order, newest first. */
  const callbacks = async (orderid: string) =>
    (await world.calls(`orderid=${orderid}&service=`)).map(({ url }) => new URL(url, world.simulators));

  return {
    api,
    order,
    callbacks,
    /** Waits for the callback of that number, and gives its fields. */
    async callback(orderid: string, number = 1): Promise<Record<string, string>> {
      const url = await until(async () => (await callbacks(orderid)).at(-number));
      return Object.fromEntries(url.searchParams);
    },
    /** Our id of his order. */
    our_id: async (orderid: string) =>
      String(
        await world.sql.fetch_value('SELECT order_id FROM partner_orders WHERE partner_order = ?', [orderid]),
      ),
  };
}
