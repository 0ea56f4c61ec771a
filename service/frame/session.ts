import { type Account, account_active, account_by_session, may_enter } from './account.ts';
import { ApiException, activation_required } from './errors.ts';
import { action, raw_param } from './input.ts';
import { throttle, within_limit } from './limits.ts';
import { is_token, stored_session } from './passwords.ts';
import { header, per_request, request } from './request.ts';
import { app_url, site } from './site.ts';

export function bearer_token(): string {
  const [, bearer] = /^bearer (.*)$/i.exec(header('authorization')) ?? [];
  return bearer?.trim() ?? (header('x-app-token').trim() || raw_param('app_token'));
}

/** What a partner's program shows in place of a session. */
export const api_key = (): string => header('x-api-key').trim() || raw_param('api_key').trim();

const signed_out = (words = 'Session expired. Please login again.') => new ApiException(words, 'AUTH', 401);

/** A white-label owner acts on his own site only; everybody else on any. */
export const user_allowed_on_this_site = async (account: Account): Promise<boolean> =>
  account.usertype !== 'wluser' || (await site()).users === account.id;

/** Actions that cost a paid call to a provider. */
const COSTLY = new Set(
  `fetch_bill plans roffer dth_plans dth_offers dth_info dth_refresh detect_operator quote captcha send_otp
   find_pan nsdl_return`.split(/\s+/),
);

/** Who has not paid his activation fee may look around, within limits. */
async function limit_newcomer(id: number): Promise<void> {
  await throttle(`pwreq:${id}`, 900, 3600);
  if (!COSTLY.has(action())) return;
  await throttle(`pwcost:${id}`, 40, 3600);
  await throttle(`pwcostd:${id}`, 150, 86_400);
}

/**
 * A browser by itself sends a call again when its line ends without an answer, and the app never hears of it. So each
 * confirmation has a value of its own, which counts once. Where the first call stands is left for the app to find out.
 */
async function refuse_resent(id: number, confirmation: string): Promise<void> {
  if (!(await within_limit(`confirmed:${id}:${confirmation}`, 1, 3600)))
    throw new ApiException(
      'No clear answer came. Please look whether it was done before you try again.',
      'SERVER_ERROR',
    );
}

/** Looks once in a request, however many of its functions ask who acts. */
const signed_in = (): Promise<Account> => per_request('signed_in', find_signed_in);

async function find_signed_in(): Promise<Account> {
  const token = bearer_token();
  const account = is_token(token) ? await account_by_session(stored_session(token)) : undefined;
  if (!account || !may_enter(account)) throw signed_out();
  if (!(await user_allowed_on_this_site(account))) throw signed_out('Invalid credentials.');
  if (account.usertype === 'staff' && !['admin', 'auth'].includes(request().module))
    throw new ApiException('Staff accounts can only use the admin panel.', 'FORBIDDEN', 403);
  if (!account_active(account)) await limit_newcomer(account.id);
  const confirmation = raw_param('confirmation');
  if (confirmation) await refuse_resent(account.id, confirmation);
  const { id, usertype } = account;
  const here = request();
  here.account = id;
  here.member = ['mainadmin', 'staff'].includes(usertype) ? 0 : id;
  here.small = ['retailer', 'distributor'].includes(usertype);
  return account;
}

/** The account behind the request's token. The gates stand in a fixed order; the first that is shut answers. */
export async function auth_user({ kyc = true } = {}): Promise<Account> {
  const account = await signed_in();
  if (kyc && account.kyc_status !== 'Completed')
    throw new ApiException('KYC verification required.', 'KYC_REQUIRED', 403, {
      kyc_url: `${app_url()}/#/user/kyc`,
    });
  return account;
}

/** Payments need an activated account. */
export function require_active(account: Pick<Account, 'status'>): void {
  if (!account_active(account)) throw activation_required();
}
