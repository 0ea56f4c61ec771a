import { as_one_reader } from '../database/reports.ts';
import { type Account, has_proved_email } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { cut, first_capital } from '../frame/text.ts';
import { may_go_on } from '../frame/tries.ts';
import { notify_user } from '../messaging/inbox.ts';
import { msg_mask } from '../messaging/redact.ts';
import { write_to } from '../messaging/templates.ts';
import { changed_by_leaders } from './leader-numbers.ts';

const CALL_US = 'If you did not expect this, please call us at once.';

export type Notice = { kind?: 'alert' | 'success'; advice?: string; link?: string };

/**
 * Tells the owner, by text and in the app, what somebody else at his open app may have done. The news are a clause, of
 * which a registered text takes 60 characters; the app has room for all of it, and for advice.
 */
export function tell_owner(
  account: Account,
  news: string,
  { kind = 'alert', advice = CALL_US, link }: Notice = {},
): void {
  after_response(async () => {
    await notify_user(account.id, kind, first_capital(news), advice, link);
    if (await may_go_on('newstext', account.id))
      await write_to(account, 'ACCOUNT_CHANGED', { NEWS: cut(news, 60) });
  });
}

export const tell_of_wrong_pins = (account: Account): void =>
  tell_owner(account, 'ten wrong PINs were typed today', {
    advice: 'If it was not you, choose a new password and a new PIN in your profile.',
    link: '/user/profile',
  });

/** Whoever was in the account may have confirmed a mailbox of his own, which a new password does not end. */
export function tell_of_new_password(account: Account): void {
  const mailbox = `Codes also go to ${msg_mask(account.email_id ?? '')}: if that is not yours, choose “Sign out of all devices” in your profile.`;
  const advice = has_proved_email(account) ? `${CALL_US} ${mailbox}` : CALL_US;
  tell_owner(account, 'your password was changed', { advice, link: '/user/profile' });
}

/** A notice has room for a dozen. */
const NAMED = 10;

/**
 * Whoever was in a leader's account may have written SIM cards of his own into others, and goes on there: first of all where
 * there is money.
 */
export const ask_about_numbers = (leaders: number[]): void =>
  after_response(async () => {
    const all = await as_one_reader(true, () => changed_by_leaders(leaders));
    for (const [leader, changed] of Map.groupBy(all, ({ member }) => Number(member.leader))) {
      const names = changed
        .toSorted((one, other) => Number(other.member.balance) - Number(one.member.balance))
        .slice(0, NAMED)
        .map(({ member }) => `@${member.username} (${member.mobile_no})`);
      const others = changed.length - names.length;
      await notify_user(
        leader,
        'alert',
        'Have you changed these mobile numbers?',
        `If not, somebody else had your phone: write the right ones in under My Team. Changed within a month: ${names.join(', ')}${others > 0 ? `, and ${others} more. Please call us: we know them all.` : ''}`,
        '/user/team',
      );
    }
  });

/** Whose the account is from now on. */
export function tell_verified(account: Account): void {
  const [name, ending] = [cut(account.owner_name, 23), String(account.uid_no).slice(-4)];
  tell_owner(account, `KYC is done for ${name}, Aadhaar ending ${ending}`, {
    kind: 'success',
    advice: 'If this is not you, please call us at once.',
    link: '/user/kyc',
  });
}
