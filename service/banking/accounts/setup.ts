// What the administrator sets for bank accounts: IMB's keys, the fee and the prices.

import type { BankSettings } from '../../../contract/banking.ts';
import { rupees } from '../../../contract/money.ts';
import { execute } from '../../database/sql.ts';
import { confirmed, named_account } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { outside } from '../../frame/config.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, raw_param, was_sent } from '../../frame/input.ts';
import { typed_rupees } from '../../frame/typed-amount.ts';
import { imb_agent } from './agents.ts';
import { imb_answered, imb_call, imb_keys, imb_keys_save } from './imb.ts';
import { imb_own_price, imb_price_for, imb_settings, imb_settings_save } from './settings.ts';

/** Asks about a request that does not exist: whoever says so has accepted the keys. */
async function try_connection(): Promise<[verdict: string, text: string]> {
  // The keys are looked at before the address, and both before any request goes out, so a set-up
  // that is only half filled in is reported by what it lacks.
  if ((await imb_keys()).source === 'none') return ['no keys', 'The IMB keys are not set.'];
  if (!outside('imb'))
    return ['no address', 'The address of IMB is not set: add addresses.imb to local.json.'];
  const answer = await imb_call('GET', '/status/connection-test', undefined, 20);
  const { http, error } = answer;
  // This stands ahead of the wider test below, so that a refusal of the keys gets its own verdict
  // and advice instead of passing for a missing answer.
  if (http === 401 || http === 403)
    return [
      'keys refused',
      `IMB refused the keys (HTTP ${http}). Check both, and ask IMB to whitelist the server IP.`,
    ];
  // A status of 500 or more counts as no answer whatever the body holds. The trim drops the space
  // that is left at the end when there is no error text.
  if (http >= 500 || !imb_answered(answer))
    return ['no answer', `IMB gave no usable answer (HTTP ${http}). ${error}`.trim()];
  return ['ok', 'IMB answered and accepted the keys.'];
}

export const bank_setup: Actions = {
  async bank_settings_get() {
    const { source } = await imb_keys();
    const { agent_fee, prices } = imb_settings();
    // Only where the keys come from is sent to the console, not the keys themselves.
    const settings: BankSettings = { configured: source !== 'none', keys_source: source, agent_fee, prices };
    return out(true, 'Successfully', settings);
  },

  async bank_settings_set() {
    const admin = await confirmed();
    // Only types that the current settings know are looked for, so a field for an unknown type is
    // ignored. With `price_retailer` sent alone, `prices` holds just `retailer`, and the merge in
    // `imb_settings_save` keeps the rest.
    const types = Object.keys(imb_settings().prices).filter((type) => was_sent(`price_${type}`));
    // Spreading `false` adds no key. An `agent_fee` of undefined would be a key, and would
    // displace the stored fee when the changes are spread over it.
    const changes = {
      ...(was_sent('agent_fee') && { agent_fee: typed_rupees(param('agent_fee'), 'The agent fee') }),
      prices: Object.fromEntries(
        types.map((type) => [type, typed_rupees(param(`price_${type}`), 'A price')]),
      ),
    };
    await imb_settings_save(changes);
    await admin_log(admin, 'bank_settings_set', '', changes);
    return out(true, 'Saved.');
  },

  async bank_keys_set() {
    const admin = await confirmed();
    const [id, secret] = [raw_param('client_id').trim(), raw_param('client_secret').trim()];
    // Both travel in headers, which take no line breaks.
    if (![id, secret].every((key) => /^[ -~]{1,500}$/.test(key)))
      throw bad_input('Enter both the Client ID and the Client Secret, as IMB gave them.');
    await imb_keys_save(id, secret);
    // Unlike the settings, the keys are not handed to the log.
    await admin_log(admin, 'bank_keys_set');
    return out(true, 'Keys saved.');
  },

  async bank_test() {
    const [verdict, text] = await try_connection();
    return out(true, 'Successfully', { verdict, text });
  },

  async bank_rate_get() {
    const member = await named_account();
    const agent = await imb_agent(member.id);
    // `own` is the price as stored, and empty if he has none, while `effective` has the floor
    // applied: an own price of 100 shows as 149 while `mainadmin` stands at 149.
    return out(true, 'Successfully', {
      effective: rupees(await imb_price_for(member)),
      own: (await imb_own_price(member)) ?? '',
      agent: agent ? { status: agent.status, agent_id: agent.agent_id } : null,
    });
  },

  async bank_rate_set() {
    const admin = await confirmed();
    const { id, username } = await named_account();
    // An empty field means no price of his own. His row is then deleted, and `imb_price_for` falls
    // back to the price of his type.
    const price = param('price') === '' ? null : typed_rupees(param('price'), 'The price');
    if (price === null) await execute('DELETE FROM imb_rates WHERE user_id = ?', [id]);
    else
      await execute('REPLACE INTO imb_rates (user_id, price, updated_at) VALUES (?, ?, NOW())', [id, price]);
    await admin_log(admin, 'bank_rate_set', username, { price: price ?? 'default' });
    return out(true, 'Price saved.');
  },
};
