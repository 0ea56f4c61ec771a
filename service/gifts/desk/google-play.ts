/*
 * Shows how Google Play recharges are routed and lets the office set Hubble up as a provider,
 * switch it on or off, and move Google Play to it or back. Setup comes first in practice, since
 * power and route work on the row that hubble_provider returns. The state can be read before that
 * and then shows 0 as the API id.
 */
import type { HubbleRechargeState } from '../../../contract/gift-desk.ts';
import { execute, fetch_all, fetch_value } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { found, out } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { GOOGLE_PLAY_OPERATOR } from '../../money/operators.ts';
import { hrc_api_id } from '../../routing/hubble/recharge.ts';
import { has_keys } from '../../routing/hubble/store.ts';
import { gc_balance_check } from '../../routing/hubble/wallet.ts';
import { api_definition } from '../../routing/providers.ts';
import {
  hrc_google_play_id,
  hrc_setup,
  hubble_provider,
  route_back,
  route_to_hubble,
} from '../google-play.ts';

/**
 * The row as the query gives it: it has the operator's api_id, from which hubrech_state works out
 * on_hubble.
 */
type Routed = Omit<HubbleRechargeState['operators'][number], 'on_hubble'> & { api_id: number | null };

export async function hubrech_state() {
  const api_id = (await hrc_api_id()) ?? 0;
  // LEFT JOIN keeps an operator that has no main or backup API; its missing names become empty
  // texts.
  const operators = await fetch_all<Routed>(
    `SELECT o.id, o.operator_name AS name, o.api_id, COALESCE(m.api_name, '') AS main, COALESCE(b.api_name, '') AS backup
     FROM operator_code o LEFT JOIN apis m ON m.api_id = o.api_id LEFT JOIN apis b ON b.api_id = o.backup_api_id
     WHERE o.operator_id = ?`,
    [GOOGLE_PLAY_OPERATOR],
  );
  const n30 = await fetch_value<number>(
    'SELECT COUNT(*) FROM recharges WHERE api_id = ? AND date > CURDATE() - INTERVAL 30 DAY',
    [api_id],
  );
  // The test api_id > 0 matters when Hubble isn't set up: the id is then 0, and an operator whose
  // own api_id is 0 would otherwise seem routed to Hubble.
  const state: HubbleRechargeState = {
    api_id,
    on: (await api_definition(api_id))?.status === '1',
    keys: await has_keys('live'),
    google_play_id: await hrc_google_play_id(),
    balance: (await gc_balance_check())?.balance ?? null,
    n30: n30 ?? 0,
    operators: operators.map(({ api_id: main, ...operator }) => ({
      ...operator,
      on_hubble: api_id > 0 && main === api_id,
    })),
  };
  return found(state);
}

export async function hubrech_setup() {
  const api_id = await hrc_setup();
  await admin_log(await acting(), 'hubrech_setup', api_id);
  // A missing Google Play code doesn't make the setup fail. The answer is still a success, but it
  // tells the next step.
  const code = (await hrc_google_play_id())
    ? 'with its code for Google Play.'
    : 'but Google Play is not among its brands. Press Read brands, then Refresh codes.';
  return out(true, `Hubble is in the API list, ${code}`, { api_id });
}

export async function hubrech_power() {
  const [{ api_id }, on] = [await hubble_provider(), param('on') === '1'];
  // Any value of "on" but "1" switches off. The status is stored as text, and hubrech_state
  // compares it with '1' in the same way.
  await execute('UPDATE apis SET status = ? WHERE api_id = ?', [on ? '1' : '0', api_id]);
  await admin_log(await acting(), 'hubrech_power', api_id, { on });
  return out(
    true,
    on ? 'Hubble is on for recharges.' : 'Hubble is off for recharges. Orders go to the backup.',
  );
}

export async function hubrech_route() {
  const [provider, back] = [await hubble_provider(), param('back') === '1'];
  // Both functions take the same provider, so the flag only picks which of them is called.
  await (back ? route_back : route_to_hubble)(provider);
  await admin_log(await acting(), 'hubrech_route', provider.api_id, { back });
  return out(true, back ? 'Google Play goes to its old API again.' : 'Google Play goes to Hubble first.');
}
