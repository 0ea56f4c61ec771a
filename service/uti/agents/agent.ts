// One agent id at rechpay opens both its UTI portal and its insurance portal.

import { atomic, changes_row, execute, fetch_value } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { company_reason } from '../../frame/company-words.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { text_in } from '../../frame/json.ts';
import { agreed, rechpay } from '../../pan/rechpay.ts';
import { page_in, refusal_of } from '../answers.ts';

export const written = (account: Account, column: keyof Account): string =>
  String(account[column] ?? '').trim();

/** Empty for an account that is no agent. */
export const agent_id_of = (account: Account): string =>
  account.insurance_active === 'YES' ? written(account, 'insurance_id') : '';

/** Who sells under an agent id now. */
export async function agent_called(agent_id: string): Promise<Account | undefined> {
  const id =
    agent_id &&
    (await fetch_value<number>(
      `SELECT id FROM loginusers WHERE insurance_id = ? AND insurance_active = 'YES' AND status = 'approved' ORDER BY id LIMIT 1`,
      [agent_id],
    ));
  return id ? account_by_id(id) : undefined;
}

/** Each column of the profile with its label, and with its name at the provider. */
const PROFILE = [
  ['owner_name', 'name', 'name'],
  ['mobile_no', 'mobile', 'mobile'],
  ['email_id', 'email', 'email'],
  ['uid_no', 'Aadhaar', 'aadhaar'],
  ['pan_no', 'PAN', 'pan'],
  ['address', 'address', 'address'],
  ['state', 'state', 'state'],
  ['pin_code', 'PIN code', 'pincode'],
] as const;

export const missing_profile = (account: Account): string[] =>
  PROFILE.filter(([column]) => !written(account, column)).map(([, label]) => label);

const degrees = (name: string) =>
  param(name)
    .replace(/[^\d.-]/g, '')
    .slice(0, 8);

/** What the provider is told of a new agent: his profile, and where the request says he stands. */
export function asked_onboarding(account: Account): Record<string, string> {
  const [latitude, longitude] = [degrees('latitude'), degrees('longitude')];
  if (!latitude || !longitude)
    throw bad_input('Location not valid. Please allow the location permission and try again.');
  if (missing_profile(account).length > 0)
    throw new ApiException(
      'Please complete your profile (name, mobile, email, Aadhaar, PAN, address) first.',
      'PROFILE',
    );
  const profile = PROFILE.map(([column, , name]) => [name, written(account, column)]);
  return { ...Object.fromEntries(profile), latitude, longitude };
}

/** Gives the agent id. That of an older registration holds, whatever the provider says now. */
export async function onboard(
  account: Account,
  person: Record<string, string>,
  on_refusal = '',
): Promise<string> {
  const answer = await rechpay('agent_onboarding', person);
  const older = await fetch_value<string>("SELECT ew_id FROM loginusers WHERE id = ? AND ew_active = 'YES'", [
    account.id,
  ]);
  const agent_id = older?.trim() || (agreed(answer) ? text_in(answer, 'results.agent_id').trim() : '');
  // Two with one id would pay for each other's sales.
  const holder = await agent_called(agent_id);
  if (holder && holder.id !== account.id)
    throw new ApiException(
      `Somebody else is an agent with your details. Please contact support.${on_refusal}`,
      'FAILED',
    );
  if (agent_id) return agent_id;
  const why = company_reason(text_in(answer, 'message')) || 'Activation failed.';
  throw new ApiException(why + on_refusal, 'FAILED');
}

/** An older account of the same person loses the id. False when another call has made him an agent meanwhile. */
export const make_agent = (account: Account, agent_id: string): Promise<boolean> =>
  atomic(async () => {
    await execute(
      `UPDATE loginusers SET insurance_id = DEFAULT, insurance_active = DEFAULT
       WHERE insurance_id = ? AND id <> ? AND status <> 'approved'`,
      [agent_id, account.id],
    );
    return changes_row(
      `UPDATE loginusers SET insurance_id = ?, insurance_active = 'YES'
       WHERE id = ? AND NOT (insurance_active <=> 'YES' AND TRIM(COALESCE(insurance_id, '')) <> '')`,
      [agent_id, account.id],
    );
  });

/** The address that signs him in at one of the two portals. */
export async function portal_login(
  call: string,
  agent: Account,
  usual: string,
): Promise<{ login_url: string }> {
  const answer = await rechpay(call, { agent_id: agent_id_of(agent) });
  const login_url = page_in(answer, 'results.login_url');
  if (!agreed(answer) || !login_url) throw refusal_of(answer, usual, 'GATEWAY_ERROR');
  return { login_url };
}
