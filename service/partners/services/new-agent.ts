/*
 * Onboards a PSA agent for a partner and charges the fee for it. `partner_psa_create` reads the
 * person once and gives `place_order` the steps `check` and `sell`. In `sell` the order matters:
 * the fee and the pending row are stored together, then the provider is asked, its answer is noted
 * on the row, and only then is a clear outcome settled. The partner's reply is worded from the row
 * as it stands at the end, not from the provider's answer.
 */
import { rupees } from '../../../contract/money.ts';
import { is_mobile, is_pin_code, valid_aadhaar, valid_pan } from '../../../contract/numbers.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, execute, exists, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { is_email } from '../../messaging/mail.ts';
import { lock_user } from '../../money/ledger.ts';
import { type Fee, take_fee } from '../../uti/fees.ts';
import { type Agent, partner_psa_settle } from '../../uti/psa/partner-agents.ts';
import { add_vle, temporary_psa_id } from '../../uti/psa/provider.ts';
import { psa_fee } from '../../uti/psa/register.ts';
import { type PanMitraAnswer, panmitra_key } from '../../uti/tokens/panmitra.ts';
import { name_param, place_order } from '../orders/place.ts';
import { order_row } from '../orders/service.ts';
import { type Reply, reply } from '../reply.ts';
import { PSA } from './agents.ts';

/**
 * `vle_id` is a temporary id made from the mobile number; the PSA ID proper comes with the
 * provider's answer. The partner sends the place as `vle_dist`. Email and PAN get one letter case
 * here, before they are checked, compared or sent.
 */
const asked_person = () => ({
  vle_id: temporary_psa_id(param('vle_mob')),
  vle_name: name_param('vle_name'),
  vle_mob: param('vle_mob'),
  vle_email: param('vle_email').toLowerCase(),
  vle_shop: param('vle_shop'),
  vle_loc: param('vle_dist'),
  vle_state: param('vle_state'),
  vle_pin: param('vle_pin'),
  vle_uid: param('vle_uid'),
  vle_pan: param('vle_pan').toUpperCase(),
});

type Person = ReturnType<typeof asked_person>;

function check_person(person: Person): void {
  const { vle_name, vle_shop, vle_loc, vle_state, vle_mob, vle_email, vle_pin, vle_uid, vle_pan } = person;
  // With `least` at 1 an empty text does not fit, so one test covers both missing and too long.
  const fits = (text: string, most: number, least = 1) => text.length >= least && text.length <= most;
  if (!fits(vle_name, 100, 3) || !fits(vle_shop, 100) || !fits(vle_loc, 60) || !fits(vle_state, 60))
    throw bad_input('vle_name, vle_shop, vle_dist and vle_state are required.');
  const reachable = is_mobile(vle_mob) && fits(vle_email, 120) && is_email(vle_email) && is_pin_code(vle_pin);
  if (!reachable || !valid_aadhaar(vle_uid) || !valid_pan(vle_pan))
    throw bad_input(
      'Check vle_mob (10 digits), vle_email, vle_pin (6 digits), vle_uid (Aadhaar) and vle_pan.',
    );
}

/**
 * A pending or successful request of whichever partner blocks the number, and so does one of our
 * own users who has an agent id. A failed request does not, so the same number can be tried again.
 */
const is_agents_mobile = async (mobile: string): Promise<boolean> =>
  (await exists("partner_psa WHERE mobile = ? AND status IN ('pending', 'success')", [mobile])) ||
  exists("loginusers WHERE mobile_no = ? AND psanew_vle_id <> ''", [mobile]);

/** The fee, which may be nothing, and the request: both or neither. */
const open_request = (fee: Fee, { vle_id, vle_mob, vle_name, vle_email }: Person) =>
  atomic(async () => {
    // The lock comes before the duplicate check, so that two requests of one buyer take turns and
    // the second finds the row of the first. A refusal from here on leaves the transaction by an
    // exception, and neither fee nor row remains.
    await lock_user(fee.buyer);
    if (await is_agents_mobile(vle_mob))
      throw new ApiException('This mobile number is already onboarded as a PSA agent.', 'DUPLICATE');
    await take_fee(fee, 'PSAACTIVE', `Purchase PSA Activation (API): ${vle_id} - ${vle_name}`);
    await insert(
      ...insertion('partner_psa', {
        user_id: fee.buyer.id,
        order_id: fee.order_id,
        vle_id,
        mobile: vle_mob,
        name: vle_name,
        email: vle_email,
        fee: rupees(fee.amount),
        created_at: now(),
        updated_at: now(),
      }),
    );
  });

/** Gives its message. That may quote the question, whose Aadhaar number and PAN we do not keep. */
async function note_answer(order_id: string, answer: PanMitraAnswer, person: Person): Promise<string> {
  const { http, status, said } = answer;
  // The numbers are masked before the text is cut. The other way round, the cut could split a
  // number at the 240th character, and the rest of it would no longer match and would stay
  // readable.
  const message = cut(
    answer.message.replaceAll(person.vle_uid, '***').replaceAll(person.vle_pan, '***'),
    240,
  );
  // Only these chosen fields are stored, not the raw answer. `tell` in the PSA service later reads
  // `registration_code` from here.
  const kept = {
    http,
    status,
    message,
    vle_status: said('vle_status'),
    registration_code: said('registration_code'),
  };
  // The status is a condition and is not changed here: a row that was settled in the meantime
  // keeps its own message and response.
  await execute(
    "UPDATE partner_psa SET response = ?, message = ?, updated_at = ? WHERE order_id = ? AND status = 'pending'",
    [write_json(kept), message, now(), order_id],
  );
  return message;
}

export function partner_psa_create(partner: Account): Promise<Reply> {
  const person = asked_person();
  const { vle_mob } = person;
  return place_order(partner, PSA, {
    defined_by: [vle_mob, person.vle_uid, person.vle_pan],
    switch: 'tokens',
    hourly: ['ppsa', 20],
    async check() {
      check_person(person);
      await panmitra_key();
      return psa_fee();
    },
    async sell({ order_id, partner_order: orderid }, amount) {
      // Reads the row anew at each call, once for settling and once for the reply. The cast relies
      // on `open_request` having stored the row first.
      const row = async () => (await order_row(partner, PSA, order_id)) as Agent;
      await open_request({ buyer: partner, amount, order_id }, person);
      // The transaction has ended by now, so no lock is held while the provider thinks, and if the
      // process stops here the pending row is already there.
      const { state, psa_id, answer } = await add_vle(person);
      const said = await note_answer(order_id, answer, person);
      // An unclear answer settles nothing, and the row stays pending.
      if (state !== 'pending') await partner_psa_settle(await row(), state, psa_id, said);

      // Another process may have settled the row meanwhile. If the provider said pending here but
      // the row now says success, the partner reads Success with the PSA ID.
      const { status, psa_id: vle_id, message } = await row();
      const named = { orderid, vle_mob };
      if (status === 'pending') return reply('Pending', message || 'Application pending', named);
      if (status === 'success')
        return reply('Success', `Agent onboarded. PSA ID: ${vle_id}`, { ...named, vle_id });
      return reply(
        'Failed',
        `Authorization Failed: ${message || 'rejected by the provider'} (fee refunded)`,
        named,
      );
    },
  });
}
