/*
 * Finds the partner behind a request and decides whether he may go on. partner_auth asks for the
 * key, the state of the account, the caller's address and the pace, in that order. A wrong key or
 * an unlisted address goes through refuse, which counts it against the caller's network. The money
 * gate and the status limit take an account that has already passed, and are called in addition by
 * what needs them.
 */
import { isIP } from 'node:net';
import { may_use_api } from '../../contract/partners.ts';
import { type Account, account_active, is_demo_user } from '../frame/account.ts';
import { ApiException } from '../frame/errors.ts';
import { throttle } from '../frame/limits.ts';
import { same_text } from '../frame/passwords.ts';
import { client_ip, client_network, plain_address } from '../frame/request.ts';
import { api_key, require_active, user_allowed_on_this_site } from '../frame/session.ts';
import { allowed_ips } from './access/addresses.ts';
import { account_by_key } from './access/keys.ts';

/** Counts for the caller's address, which others may share, on a rented server or behind one front. */
async function refuse(refusal: ApiException): Promise<never> {
  const words = 'Too many wrong attempts from this IP address. Try again in a few minutes.';
  // Throws by itself once 20 refusals have been counted in 600 seconds, so from the 21st on the
  // caller no longer learns what was wrong.
  await throttle(`pfail:${client_network()}`, 20, 600, words);
  throw refusal;
}

async function holder_of_key(): Promise<Account> {
  const key = api_key();
  const account = await account_by_key(key);
  if (account) return account;
  const words = key ? 'Invalid API key.' : 'Missing API key. Send it in the X-API-Key header.';
  return refuse(new ApiException(words, 'INVALID_KEY', 401));
}

async function require_listed_address(partner: Account): Promise<void> {
  const caller = client_ip();
  const listed = (await allowed_ips(partner)).map(({ ip }) => ip.trim());
  // plain_address brings a stored mapped IPv6 form to the form of the caller's address. A row that
  // holds no address is skipped, so the empty fallback is not what decides.
  if (listed.some((ip) => isIP(ip) && same_text(plain_address(ip) ?? '', caller))) return;
  const words =
    listed.length > 0
      ? `IP address not whitelisted: ${caller}`
      : `No server IP is whitelisted for this account yet. Your IP: ${caller}. Add it in API Access.`;
  return refuse(new ApiException(words, 'IP_NOT_ALLOWED', 403));
}

/** The partner behind the request. The gates stand in a fixed order; the first that is shut answers. */
export async function partner_auth(): Promise<Account> {
  const partner = await holder_of_key();
  // Thrown directly and not through refuse: the key was right, so this does not count as a wrong
  // attempt.
  if (!may_use_api(partner) || !account_active(partner) || !(await user_allowed_on_this_site(partner)))
    throw new ApiException('This API account is not active.', 'ACCOUNT_INACTIVE', 403);
  await require_listed_address(partner);
  // Counted per partner and only after the other gates, so refused callers cannot use up his 600
  // requests a minute.
  await throttle(`pall:${partner.id}`, 600, 60);
  return partner;
}

/** Before everything that debits his wallet. */
export async function partner_money_gate(partner: Account): Promise<void> {
  require_active(partner);
  if (partner.kyc_status !== 'Completed')
    throw new ApiException(
      'KYC verification is required before this service can be used.',
      'KYC_REQUIRED',
      403,
    );
  if (is_demo_user(partner))
    throw new ApiException('Demo accounts cannot place orders.', 'DEMO_ACCOUNT', 403);
  // Comes last, so an order refused for KYC or as a demo takes nothing from the 120 a minute.
  await throttle(`pmoney:${partner.id}`, 120, 60);
}

/** All questions about a state share one limit. */
export const status_throttle = ({ id }: Account): Promise<void> => throttle(`pstat:${id}`, 300, 60);
