/*
 * Lets the office read and change the settings of this service, store the key for PAAM, and try
 * whether PAAM answers. Both changes ask for confirmed() first and write to the admin log only
 * after the saving call has returned. The trial asks for the lists of proofs and turns the result
 * into a verdict with a sentence to show.
 */
import type { DeskSettings } from '../../../../contract/pan-offline.ts';
import { confirmed } from '../../../frame/acting.ts';
import { admin_log } from '../../../frame/admin-log.ts';
import { bad_input, out } from '../../../frame/answer.ts';
import { input, param, raw_param } from '../../../frame/input.ts';
import { paam_message } from '../paam/call.ts';
import { paam_configured, paam_keys, save_typed_key } from '../paam/key.ts';
import { ask_for_proofs } from '../paam/proofs.ts';
import { paam_settings, paam_settings_save } from '../settings.ts';

export async function paam_settings_get() {
  const settings: DeskSettings = {
    ...paam_settings(),
    configured: await paam_configured(),
    keys_source: (await paam_keys()).source,
  };
  return out(true, 'Successfully', settings);
}

export async function paam_settings_set() {
  const admin = await confirmed();
  const sent: Record<string, string> = {};
  // Each settings path is turned into the name of a request field: prices.new.x becomes
  // price_new_x. A path whose field was not sent gives undefined and stays out of the log.
  // auto_probe becomes a boolean, true only for '1'.
  await paam_settings_save((path) => {
    const field = path.replace(/^prices\.(\w+)\./, 'price_$1_');
    if (!(field in input())) return undefined;
    sent[field] = param(field);
    return field === 'auto_probe' ? sent[field] === '1' : sent[field];
  });
  await admin_log(admin, 'paam_settings_set', '', sent);
  return out(true, 'Saved.');
}

export async function paam_key_set() {
  const admin = await confirmed();
  const key = raw_param('paam_key').trim();
  // It travels in a header, which takes no other letters.
  if (!/^[ -~]{16,}$/.test(key)) throw bad_input('Paste the whole key: it has at least 16 characters.');
  await save_typed_key(key);
  // The entry says that a key was set, without the key itself.
  await admin_log(admin, 'paam_key_set');
  return out(true, 'Key saved.');
}

export async function paam_test() {
  const { result, proofs } = await ask_for_proofs();
  if (proofs && result.http === 200) {
    const { identity, address, dob } = proofs;
    const text = `PAAM answers: ${identity.length} identity, ${address.length} address and ${dob.length} date of birth proofs.`;
    return out(true, 'OK', { verdict: 'ok', text });
  }
  // Empty signs drop out, such as an http of 0 or a blank error. The answer is still a success,
  // since the trial itself ran; the verdict carries the failure.
  const signs = [result.http && `HTTP ${result.http}`, result.error, paam_message(result, '')].filter(
    Boolean,
  );
  return out(true, 'OK', { verdict: 'failed', text: `PAAM did not give its lists: ${signs.join(', ')}` });
}
