/*
 * Gathers what an agent needs to sign in at the provider, from the account row and the stored
 * answers. The id and its status come straight from the row, so those checks need no query, while
 * the registration code is searched for in the stored answers. When it is not there, the provider
 * is asked and his answer stored, so that the next search finds it. The app gets all the details,
 * the mail only the id and a link.
 */
import type { PsaLogin } from '../../../contract/uti.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, after_response, out } from '../../frame/answer.ts';
import { escape_html } from '../../frame/text.ts';
import { is_email, send_mail } from '../../messaging/mail.ts';
import { psa_registration_code, store_code, stored_answers } from './codes.ts';
import { psa_login_url, vle_status } from './provider.ts';

export const psa_id_of = (account: Account): string => String(account.psanew_vle_id ?? '').trim();

/**
 * The id alone is not enough, since a pending request already has a temporary one.
 */
export const is_approved = (account: Account): boolean =>
  psa_id_of(account) !== '' && String(account.psanew_vle_id_status).toLowerCase() === 'success';

const stored_code = async ({ id }: Account) => psa_registration_code(await stored_answers(id));

/** The provider's first password is the id itself. */
export const psa_login_details = async (account: Account): Promise<PsaLogin> => ({
  login_id: psa_id_of(account),
  password: psa_id_of(account),
  registration_code: await stored_code(account),
  login_url: psa_login_url(),
  status: String(account.psanew_vle_id_status ?? ''),
});

/** An approved agent's code; the provider is asked when we have none. Empty when it has none either. */
export async function psa_fetch_code(account: Account): Promise<string> {
  const known = await stored_code(account);
  // A request that is still pending gets the empty code back without a call to the provider.
  if (known || !is_approved(account)) return known;
  const { answer } = await vle_status(psa_id_of(account));
  const code = answer.status === 'SUCCESS' ? answer.said('registration_code', 'code') : '';
  // An empty code is not stored, so the next request asks again.
  if (code) await store_code(account.id, code, answer.json);
  return code;
}

export const code_answer = (registration_code: string): Answer =>
  registration_code
    ? out(true, 'Registration code received.', { registration_code })
    : out(false, 'PAN Mitra has not given a registration code yet.', { registration_code });

/** Queues the mail, and tells whether there is one. Password and code stay in the app. */
export function psa_mail_details(account: Account, psa_id = psa_id_of(account)): boolean {
  const to = (account.email_id ?? '').trim();
  if (!psa_id || !is_email(to)) return false;
  // An empty address leaves the link out of the mail.
  const page = psa_login_url();
  const html = `<p>Login ID: <b>${escape_html(psa_id)}</b></p>
<p><b>The registration code is required for your first login.</b> Change the password after you log in.</p>
<p>Your password and the registration code are shown in the app, on the UTI Tokens screen under the PSA agent tab.</p>
${page && `<p><a href="${escape_html(page)}">Open the PSA login page</a></p>`}`;
  after_response(() => send_mail(to, { subject: 'Your UTI PSA login details', html }));
  return true;
}
