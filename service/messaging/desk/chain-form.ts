import { bad_input } from '../../frame/answer.ts';
import { input, param_list } from '../../frame/input.ts';
import { is_record, text_in, value_in } from '../../frame/json.ts';
import type { ChainSettings } from '../chain-settings.ts';

const text = (from: unknown, name: string) => text_in(from, name).trim();

/** The members of a map, each read anew; one that is read as empty is left out. */
const each_of = <T>(map: unknown, read: (member: unknown) => T | ''): Record<string, T> =>
  Object.fromEntries(
    Object.entries(is_record(map) ? map : {}).flatMap(([name, member]) => {
      const value = read(member);
      return value === '' ? [] : [[name, value]];
    }),
  );

const variable = (name: unknown) => (typeof name === 'string' ? name.trim() : '');

const rule = (sent: unknown) => text(sent, 'key') && { key: text(sent, 'key'), value: text(sent, 'value') };

const sms_entry = (sent: unknown) =>
  text(sent, 'sid') && { sid: text(sent, 'sid'), params: each_of(value_in(sent, 'params'), variable) };

const whatsapp_entry = (sent: unknown) =>
  text(sent, 'wid') && {
    wid: text(sent, 'wid'),
    body: [value_in(sent, 'body')].flat().map(variable).filter(Boolean),
    button: text(sent, 'button'),
  };

/** The chain's settings from the request, in the shapes that sending relies on. */
export function asked_chain(): ChainSettings {
  const { judge, pns } = input();
  // Read as empty, it would wipe the account.
  if (!is_record(pns)) throw bad_input('The PNS Chat settings are missing.');
  const authkey = text(pns, 'authkey');
  // It travels in a header.
  if (/[^ -~]/.test(authkey)) throw bad_input('The auth key holds signs that no key has.');
  return {
    order: param_list('order'),
    off: param_list('off'),
    judge: each_of(judge, rule),
    pns: {
      authkey,
      sender: text(pns, 'sender'),
      pe_id: text(pns, 'pe_id'),
      sms_map: each_of(pns.sms_map, sms_entry),
      wa_map: each_of(pns.wa_map, whatsapp_entry),
    },
  };
}
