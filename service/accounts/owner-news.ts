import type { Account } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { cut, first_capital } from '../frame/text.ts';
import { may_go_on } from '../frame/tries.ts';
import { notify_user } from '../messaging/inbox.ts';
import { write_to } from '../messaging/templates.ts';

/** What a registered text takes of them. */
export const LONGEST_NEWS = 60;

const CALL_US = 'If you did not expect this, please call us at once.';

export type Notice = { kind?: 'alert' | 'success'; advice?: string; link?: string };

/**
 * Tells the owner, by text and in the app, what somebody else at his open app may have done. The news are a clause,
 * whose beginning stands in the text; the app has room for all of it, and for advice.
 */
export function tell_owner(
  account: Account,
  news: string,
  { kind = 'alert', advice = CALL_US, link }: Notice = {},
): void {
  after_response(async () => {
    await notify_user(account.id, kind, first_capital(news), advice, link);
    if (await may_go_on('newstext', account.id))
      await write_to(account, 'ACCOUNT_CHANGED', { NEWS: cut(news, LONGEST_NEWS) });
  });
}

export const tell_of_wrong_pins = (account: Account): void =>
  tell_owner(account, 'ten wrong PINs were typed today', {
    advice: 'If it was not you, choose a new password and a new PIN in your profile.',
    link: '/user/profile',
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
