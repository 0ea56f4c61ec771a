// Whoever once had a shop's phone and PIN in his hands, as its distributor or a helper has, may have left something there
// that lets him in again, or brings him its money. This table tells which step against him ends what. Nothing else ends it,
// but for a new password: sessions, trusted phones, codes and orders for the activation fee carry the mark of the old one.

import { among } from '../database/conditions.ts';
import { atomic, execute, fetch_all } from '../database/sql.ts';
import { type Account, account_by_id } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { token_hash } from '../frame/passwords.ts';
import { address_of_site } from '../frame/site.ts';
import { refuse_others_papers } from './kyc/evidence.ts';
import { LONGEST_NEWS, type Notice, tell_owner } from './owner-news.ts';
import { ask_about_rest } from './what-stays.ts';

type Ids = number[];

const rows =
  (change: string, column = 'user_id') =>
  async (ids: Ids) => {
    const [where, ...values] = among(column, ids);
    await execute(`${change} WHERE ${where}`, values);
  };

const columns = (values: string) => rows(`UPDATE loginusers SET ${values}`, 'id');

/** How it ends, in many accounts at once: a leader's program could empty his shops one after the other meanwhile. */
const LEFT = {
  /** First of all: whoever is just coming in has read `sign_outs` before, waits from here on, and is refused. */
  session: columns('app_token = NULL, sign_outs = sign_outs + 1'),
  /** They stay known: strangers must not shut their owner out on them. */
  phones: rows("UPDATE api_trusted_devices SET made_with = 'removed'"),
  /** Whoever is in goes on, and trusts the one in his hand. */
  other_phones: async (ids: Ids) => {
    await columns('sign_outs = sign_outs + 1')(ids);
    const [where, ...values] = among('user_id', ids);
    await execute(
      `UPDATE api_trusted_devices SET made_with = 'removed' WHERE ${where} AND ? NOT IN (token_hash, old_hash)`,
      [...values, token_hash(param('device_token'))],
    );
  },
  fingerprint: rows('DELETE FROM api_pay_tokens'),
  codes: rows('DELETE FROM api_otp'),
  mailbox: columns("proved_email = ''"),
  /** What a step leaves, the owner is asked about. */
  rest: async (ids: Ids) => ask_about_rest(ids),
  servers: forget_servers,
  deletion: keep_accounts,
  bank: columns('bank_details = NULL'),
  papers: refuse_others_papers,
};

const WAYS_IN = ['session', 'phones', 'fingerprint', 'codes', 'mailbox', 'rest'] as const;

const STEPS = {
  /** On another phone now, or its owner wants none. */
  fingerprint: ['fingerprint'],
  /** Somebody may know the old one, or have the phone that its owner takes from his list. */
  new_pin: ['fingerprint', 'rest'],
  removed_phone: ['fingerprint', 'rest'],
  /** The owner writes a new one in: the old SIM card may be stolen, and have let somebody's phone in. */
  own_number: ['other_phones'],
  /** An owner who has only forgotten his can choose one himself. */
  pin_from_office: ['fingerprint', 'servers', 'rest'],
  /** From the owner, or from whoever had a code. Sessions, trusted phones and codes end by themselves. */
  new_password: ['rest'],
  /**
   * Somebody may be in: the owner signs out everywhere, somebody else writes him a new mail address, shuts him out or
   * lets him in, or his site gets another address.
   */
  doubt: WAYS_IN,
  /**
   * Somebody else had it: a new password or number comes from the office or the leader, he has another leader, or must
   * show new papers.
   */
  given_back: [...WAYS_IN, 'servers', 'deletion', 'papers'],
  /** The office takes out one of these when their owner asks it to. Most bank accounts are right, so nothing else ends one. */
  deletion: ['deletion'],
  bank: ['bank'],
} satisfies Record<string, ReadonlyArray<keyof typeof LEFT>>;

export type Step = keyof typeof STEPS;

type Who = Pick<Account, 'id'>;

export async function end_left_behind(accounts: Who[], step: Step): Promise<void> {
  const ids = accounts.map(({ id }) => id);
  if (ids.length === 0) return;
  await atomic(async () => {
    for (const thing of STEPS[step]) await LEFT[thing](ids);
  });
}

async function tell(id: number, news: string, notice: Notice): Promise<void> {
  const account = await account_by_id(id);
  if (account) tell_owner(account, news, notice);
}

/** Nobody can tell which server is whose but the partner, who is told at once. */
async function forget_servers(ids: Ids): Promise<void> {
  const [where, ...values] = among('user_id', ids);
  const gone = await fetch_all<{ user_id: number; ip: string }>(
    `DELETE FROM api_ip WHERE ${where} RETURNING user_id, ip`,
    values,
  );
  for (const [id, servers] of Map.groupBy(gone, ({ user_id }) => user_id)) {
    const advice = `For your safety no server may call it now. List yours again under API Access, and look whether key and callback address are yours. Until now these were listed: ${servers.map(({ ip }) => ip).join(', ')}`;
    await tell(id, 'the API waits until you list your servers again', { advice, link: '/user/api-access' });
  }
}

async function keep_accounts(ids: Ids): Promise<void> {
  const [where, ...values] = among('id', ids);
  const leaving = await fetch_all<Who>(
    `SELECT id FROM loginusers WHERE delete_requested <> '' AND ${where} FOR UPDATE`,
    values,
  );
  await columns("delete_requested = ''")(leaving.map(({ id }) => id));
  const advice = 'If you want us to delete it, please ask again in your profile.';
  for (const { id } of leaving)
    await tell(id, 'your account will not be deleted', { kind: 'success', advice, link: '/user/profile' });
}

type Reason = { step: Step; news: string; advice: string };

/** They read why, one after the other. The news are a clause. */
export async function sign_in_anew(members: Who[], { step, news, advice }: Reason): Promise<void> {
  await end_left_behind(members, step);
  for (const member of members)
    after_response(() => tell(member.id, news, { advice, link: '/user/profile' }));
}

/**
 * Phones make a link of whatever looks like an address: half of one leads to somebody else, and one without "https://" is
 * asked for in the open, where the owner of a wifi can answer.
 */
export function where_to_sign_in(domain: string): string {
  const news = `sign in at ${address_of_site(domain).origin} only`;
  return news.length > LONGEST_NEWS ? 'you sign in at a new address now, please call us for it' : news;
}

/** Whatever answers at the old address may be somebody else's, who then reads what browsers keep for it. */
export const at_new_address = (domain: string): Reason => ({
  step: 'doubt',
  news: where_to_sign_in(domain),
  advice: 'Another page may answer at the old address. Type no password there.',
});

/** Most leaders have set up their shops, often on a device of their own, and would go on selling from them. */
export const after_leader = (leader: string, news: string, new_domain?: string): Reason => ({
  step: 'given_back',
  news: new_domain ? where_to_sign_in(new_domain) : news,
  advice: `@${leader} may know your password and PIN. Choose new ones in your profile.`,
});
