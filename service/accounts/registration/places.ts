import { state_id_of, state_name } from '../../../contract/indian-states.ts';
import { is_pin_code } from '../../../contract/numbers.ts';
import { type Place, place_in } from '../../../contract/places.ts';
import { execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { outside } from '../../frame/config.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { http_call } from '../../frame/http.ts';
import { param } from '../../frame/input.ts';
import { read_json } from '../../frame/json.ts';
import { throttle, within_limit } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { client_network } from '../../frame/request.ts';
import { cut } from '../../frame/text.ts';

/** Keeps the letters, digits and signs that place names are made of. */
const place_clean = (name: string): string =>
  cut(name.replace(/[^\p{L}\p{M}\p{N} .,&()-]/gu, '').trim(), 100);

/** What the directory knows about a PIN code; throws when it cannot be asked. */
async function ask_directory(pin_code: string, seconds: number): Promise<Place | null> {
  const directory = outside('pincode', 'https://api.postalpincode.in/pincode');
  const answer = await http_call('GET', `${directory}/${pin_code}`, null, [], seconds);
  const decoded = read_json(answer.body);
  if (!Array.isArray(decoded)) throw new Error(answer.error || `unreadable answer (HTTP ${answer.code})`);
  const place = place_in(decoded);
  if (!place) return null;
  const { state, district, block, areas } = place;
  return { state: place_clean(state), district: place_clean(district), block: place_clean(block), areas };
}

/** The directory is a help, never a condition: without it the form's own words count. */
const look_up = (pin_code: string, seconds: number): Promise<Place | null> =>
  ask_directory(pin_code, seconds).catch((error) => {
    log('auth', `lookup of PIN code ${pin_code} failed: ${error.message}`);
    return null;
  });

/** Where a new account is at home, from its PIN code and what its form says. */
export async function pin_location(
  pin_code: string,
  form: { state: string; district_name: string; taluka_name: string },
) {
  const found = await look_up(pin_code, 4);
  return {
    state_name: found?.state || place_clean(state_name(form.state)),
    district_name: found?.district || place_clean(form.district_name),
    taluka_name: found?.block || place_clean(form.taluka_name),
  };
}

/**
 * With the district that some services need of their agents, and nobody can type later: the directory may have been
 * silent when he joined.
 */
export async function with_district(member: Account): Promise<Account> {
  const pin_code = String(member.pin_code ?? '');
  if (member.district_name || !is_pin_code(pin_code)) return member;
  // It may never have heard of this PIN code, and a profile is opened as often as anybody likes.
  if (!(await within_limit(`district:${member.id}`, 5, 3600))) return member;
  const district_name = (await look_up(pin_code, 4))?.district;
  if (!district_name) return member;
  await execute("UPDATE loginusers SET district_name = ? WHERE id = ? AND district_name = ''", [
    district_name,
    member.id,
  ]);
  return { ...member, district_name };
}

export const places: Actions = {
  async pin_info() {
    await throttle(`pininfo-ip:${client_network()}`, 60, 3600);
    const pin_code = param('pin_code');
    if (!is_pin_code(pin_code)) throw bad_input('Enter a 6-digit PIN code');
    const place = await look_up(pin_code, 6);
    if (!place) return out(true, 'PIN code not found', { found: false });
    return out(true, 'OK', { found: true, state_id: state_id_of(place.state), ...place });
  },
};
