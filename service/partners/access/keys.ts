import { randomBytes } from 'node:crypto';
import type { NewKeys } from '../../../contract/partners.ts';
import { among } from '../../database/conditions.ts';
import { execute, fetch_one } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { after_response } from '../../frame/answer.ts';
import { has_older_portal } from '../../frame/config.ts';
import { same_text, stored_keys, token_hash } from '../../frame/passwords.ts';
import { notify_user } from '../../messaging/inbox.ts';
import { partner_secrets } from '../../messaging/partner-callback.ts';

/** Replaces key and secret. The key is only ever compared, so its digest is kept; the secret must sign. */
export async function make_keys(partner: Account): Promise<NewKeys> {
  const api_key = Array.from({ length: 5 }, () => randomBytes(3).toString('hex')).join('-');
  const secret = randomBytes(10).toString('hex');
  const stored = [token_hash(api_key), await partner_secrets.seal(secret)];
  await execute('UPDATE loginusers SET api_key = ?, secret = ? WHERE id = ?', [...stored, partner.id]);
  after_response(() =>
    notify_user(
      partner.id,
      'alert',
      'Your API now takes a new key, and no other one',
      'If nobody in your team has made it, make a new one under API Access.',
      '/user/api-access',
    ),
  );
  return { api_key, secret };
}

/** A key that an older portal kept plain becomes its digest at its first use, once that portal no longer reads it. */
export async function account_by_key(key: string): Promise<Account | undefined> {
  const forms = stored_keys(key);
  const [has_it, ...values] = among('api_key', forms);
  const row = await fetch_one<{ id: number; api_key: string }>(
    `SELECT id, api_key FROM loginusers WHERE ${has_it} ORDER BY id LIMIT 1`,
    values,
  );
  if (!row || !forms.some((form) => same_text(form, row.api_key))) return undefined;
  const digest = token_hash(key);
  if (row.api_key !== digest && !has_older_portal())
    await execute('UPDATE loginusers SET api_key = ? WHERE id = ? AND api_key = ?', [digest, row.id, key]);
  return account_by_id(row.id);
}
