/*
 * Builds a complete paper application and sends it through the retailer's counter, with the
 * administrator's desk and direct looks at the tables beside it. Tests usually start from filled,
 * change the fields they care about, and follow the order by the order_id that apply returns.
 */
import { randomInt } from 'node:crypto';
import { JPEG as picture } from './kyc.ts';
import type { World } from './world.ts';

const AADHAAR_CARD = 'AADHAAR Card issued by UIDAI';

/**
 * Pads a short start with dots and leaves a longer one whole: '%PDF-1.4' has 8 characters and gets
 * 392 dots, which makes 400 bytes. Latin-1 writes one byte for each character, so the size holds
 * for binary text too.
 */
export const file_of = (start: string, size = 400) =>
  Buffer.from(start.padEnd(size, '.'), 'latin1').toString('base64');
/**
 * Latin-1 keeps each byte as one character, so file_of gets the same picture back; UTF-8 would
 * spoil its bytes.
 */
export const JPEG = picture.toString('latin1');

/** An adult's application that passes, with an Aadhaar number of its own. */
export const filled = (changes: Record<string, unknown> = {}) => ({
  mode: 'Physical PAN Card',
  first_name: 'Ravi',
  last_name: 'Das',
  dob: '1990-08-15',
  gender: 'Male',
  aadhaar_number: String(randomInt(2e11, 1e12)),
  aadhaar_name: 'Ravi Das',
  mobile: '9830012300',
  email: 'Ravi@example.in',
  father_last_name: 'Das',
  mother_last_name: 'Das',
  address1: '12 A',
  address2: 'Lake Road',
  address3: 'Kalighat',
  address4: 'Kolkata',
  district: 'Kolkata',
  state: '32',
  pincode: '700026',
  area_code: 'wbg',
  ao_type: 'w',
  range_code: '146',
  ao_no: '1',
  identity_proof: AADHAAR_CARD,
  address_proof: AADHAAR_CARD,
  dob_proof: AADHAAR_CARD,
  income_source: 'Salary',
  capacity: 'Self',
  verifier_name: 'Ravi Das',
  verification_place: 'Kolkata',
  photo: `data:image/jpeg;base64,${file_of(JPEG)}`,
  signature: file_of(JPEG),
  documents_pdf: file_of('%PDF-1.4'),
  ...changes,
});

/** The first retailer's counter and the administrator's desk. */
export function pan_offline(world: World) {
  const { retailer, mainadmin } = world.accounts;
  const shop = async (action: string, fields: Record<string, unknown> = {}) => {
    // Ten applications an hour are too few for a test.
    await world.sql.execute('DELETE FROM api_throttle');
    return world.call('paampan', action, { t_pin: retailer.t_pin, ...fields }, retailer);
  };
  // Throws nothing itself for an unknown order; the exclamation mark only quiets the type checker.
  const row = async (order_id: string) =>
    (await world.sql.fetch_one('SELECT * FROM paam_apps WHERE order_id = ?', [order_id]))!;
  return {
    shop,
    row,
    desk: (action: string, fields: Record<string, unknown> = {}, who = mainadmin) =>
      world.call('admin', action, { t_pin: who.t_pin, ...fields }, who),
    async apply(changes: Record<string, unknown> = {}) {
      const form = filled(changes);
      const answer = await shop('submit', form);
      const order_id: string = answer.results.order_id;
      // The id is read from the stored row, so a form that leaves no row makes this throw. For a
      // refusal, call shop with the form instead.
      return { form, answer, order_id, id: Number((await row(order_id)).id) };
    },
    /** The ledger's rows of an order and of its corrections, as "RT1000001 debit 107.00". */
    ledger: async (order_id: string) =>
      (
        await world.sql.fetch_all(
          'SELECT user, type, amount FROM paymentreq WHERE reference LIKE ? ORDER BY id',
          [`%${order_id}%`],
        )
      ).map((movement) => Object.values(movement).join(' ')),
  };
}
