import type { ReadyAccount } from './template.ts';
import type { World } from './world.ts';

// biome-ignore format: one part of the form a line
export const PAN2_FORM = {
  app_category: 'Individual', app_mode: 'P', title: '2', first_name: ' mira  devi', last_name: 'Kale', dob: '1990-01-31',
  gender: 'Female', aadhaar_name: 'Mira Kale', email: 'Mira@Example.in', father_last_name: 'Kale', mother_last_name: 'Kale',
  address1: '12', address2: 'Shanti Niwas', address3: 'Laxmi Road', address4: 'Haveli', state: '19', district: 'PUNE', pincode: '411030',
  identity_proof: '16', address_proof: '21', dob_proof: '21', income_source: '1', capacity: '1',
  verifier_name: 'Mira Kale', verification_place: 'Pune',
};

/** Orders of the first retailer, and the office's hand. */
export function uti_helpers(world: World) {
  const { retailer, mainadmin } = world.accounts;
  let people = 0;
  const paying = (module: string, action: string, fields: object, who: ReadyAccount) =>
    world.call(module, action, { t_pin: who.t_pin, ...fields }, who);
  /** The limits would stop a test that does in seconds what a shop does in a day. */
  const unlimited = async <T>(call: () => Promise<T>) => {
    await world.sql.execute('DELETE FROM api_throttle');
    return call();
  };
  return {
    paying,
    /** A PAN 2.0 application of a new person whose mobile ends so. */
    apply: (ending: string, fields = {}) => {
      const person = { mobile: `98220011${ending}`, aadhaar_number: String(500_000_000_000 + ++people) };
      return unlimited(() => paying('utipan', 'submit', { ...PAN2_FORM, ...person, ...fields }, retailer));
    },
    buy: (qty: number, fields = {}) =>
      paying('tokens', 'purchase', { psanew_vle_id: 'PANM-KAVRO9820010005', qty, ...fields }, retailer),
    desk: (action: string, fields = {}, who = mainadmin) => paying('admin', action, fields, who),
    row_of: async (table: string, order_id: string) =>
      (await world.sql.fetch_one(`SELECT * FROM ${table} WHERE order_id = ?`, [order_id]))!,
    /** What a piece of work changed in each wallet. */
    async gained(work: () => Promise<unknown>): Promise<Record<string, number>> {
      const since = await world.sql.fetch_value<number>('SELECT MAX(id) FROM paymentreq');
      await work();
      const rows = await world.sql.fetch_all(
        `SELECT user, SUM(IF(type = 'credit', amount, -amount)) AS net FROM paymentreq WHERE id > ? GROUP BY user HAVING net <> 0`,
        [since ?? 0],
      );
      return Object.fromEntries(rows.map(({ user, net }) => [user, Number(net)]));
    },
  };
}
