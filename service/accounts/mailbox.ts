// Codes go by mail only to an address whose owner has shown that he reads them there.

import { update_of } from '../database/insertion.ts';
import { changes_row, execute, fetch_all } from '../database/sql.ts';
import { type Account, has_proved_email } from '../frame/account.ts';
import { today } from '../frame/clock.ts';
import { hold_session } from '../frame/session.ts';
import { notify_user } from '../messaging/inbox.ts';
import { msg_mask } from '../messaging/redact.ts';
import { while_nobody_joins } from './new-account.ts';

/** The account's owner has read a code that came to its address. Whoever else has only typed that one loses it. */
export const keep_proved_email = (account: Account): Promise<void> =>
  while_nobody_joins(async () => {
    const { id, email_id } = account;
    await hold_session(account);
    // Two who read the same mails may confirm it at once.
    const proven =
      'UPDATE loginusers SET proved_email = email_id, proved_email_on = CURRENT_DATE, email_asked_on = NULL WHERE id = ? AND email_id = ?';
    if (!(await changes_row(proven, [id, email_id]))) return;
    const others = await fetch_all<Pick<Account, 'id'>>(
      'SELECT id FROM loginusers WHERE email_id = ? AND id <> ?',
      [email_id, id],
    );
    for (const other of others) {
      await execute(...update_of('loginusers', other.id, { email_id: null }));
      await notify_user(
        other.id,
        'alert',
        'Your email address was taken out of your account',
        'Its owner has confirmed it for another account. Please add your own.',
        '/user/profile',
      );
    }
  });

/**
 * Whoever leaves a mailbox unopened for long loses it, and its company may give the name to somebody else, who would then
 * get the codes. So its owner is asked once a year, and has a month: some get no texts.
 */
export async function forget_old_mailboxes(): Promise<void> {
  const old = 'proved_email_on < CURRENT_DATE - INTERVAL 1 YEAR';
  await execute(
    `UPDATE loginusers SET proved_email = '', proved_email_on = NULL
     WHERE ${old} AND email_asked_on < CURRENT_DATE - INTERVAL 1 MONTH`,
  );
  const members = await fetch_all<Account>(
    `SELECT id, email_id, proved_email FROM loginusers WHERE ${old} AND email_asked_on IS NULL LIMIT 500`,
  );
  for (const member of members) {
    const asked = await changes_row(...update_of('loginusers', member.id, { email_asked_on: today() }));
    if (asked && has_proved_email(member))
      await notify_user(
        member.id,
        'alert',
        'Please confirm your email address again',
        `Codes of your account also go to ${msg_mask(member.email_id ?? '')}. If you do not confirm within a month that you still read them there, they will go to your mobile only.`,
        '/user/profile',
      );
  }
}
