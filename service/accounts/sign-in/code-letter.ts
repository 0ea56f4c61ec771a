import { type Account, has_proved_email } from '../../frame/account.ts';
import { log } from '../../frame/log.ts';
import { password_mark } from '../../frame/passwords.ts';
import { sends_texts } from '../../messaging/chain.ts';
import type { Variables } from '../../messaging/pns-chat.ts';
import { msg_mask } from '../../messaging/redact.ts';
import { type Delivery, goes_in_place_of, send_template } from '../../messaging/templates.ts';
import { find_device } from './trusted-devices.ts';

/** What a code is for: signing in, a new PIN, showing that a mail address is one's own, or a new password. */
export type CodePurpose = 'login' | 'pin' | 'email' | 'reset';

/** Each is asked for by somebody who has given his password. */
export type OwnPurpose = Exclude<CodePurpose, 'reset'>;

/**
 * He has given his password, and must not stay outside for as long as a gateway is down, or the office has his number to
 * find out. Without a device that the account has never turned against he may be a thief who has typed that address.
 */
async function gets_mail_at_last(account: Account): Promise<boolean> {
  const { made_with = '' } = (await find_device(account)) ?? {};
  return !account.mobile_no || ['known', password_mark(account)].includes(made_with);
}

/** How a code leaves, if not by text alone. */
const WAYS: Record<CodePurpose, (account: Account) => Variables | Promise<Variables>> = {
  login: async (account) => ({
    _mail: has_proved_email(account) ? 'always' : (await gets_mail_at_last(account)) ? 'unsent' : '',
  }),
  // Where somebody sits at the open app, the owner's mails are often open beside it.
  pin: () => ({ _text: 'PIN_OTP' }),
  email: () => ({ _only: 'mail', _mail: 'always' }),
  reset: (account) => ({ _text: 'PASSWORD_OTP', _mail: has_proved_email(account) ? 'always' : '' }),
};

/**
 * How the owner hears of a new PIN. Its code always goes to his phone alone, and a second text would tell it nothing,
 * unless the first said less. One for a new password may have reached no phone, and been guessed.
 */
export const way_of_pin_news = async (): Promise<Variables> =>
  (await goes_in_place_of('OTP', 'PIN_OTP')) ? { _only: 'mail' } : {};

/** Tells the person where to look for his code. */
function where_it_went({ sent, by, mail }: Delivery, mobile: string, email: string): string {
  const ways = [
    sent && `by ${by === 'WHATSAPP' ? 'WhatsApp' : 'SMS'} to ${mobile}`,
    mail && `by email to ${email}`,
  ].filter(Boolean);
  if (ways.length > 0) return `Enter the 4-digit code we sent ${ways.join(' and ')}.`;
  return mobile === ''
    ? 'Your account has no mobile number now, so no code can reach you. Please call us with your new one.'
    : `We could not confirm that the SMS to ${mobile} was sent. Wait a few seconds, then ask for another code. If none arrives, contact support.`;
}

/** Whether there is a way for a code for a new password, which may leave by text only `with_text`. */
export const reaches_owner = async (account: Account, with_text: boolean): Promise<boolean> =>
  Boolean(with_text && account.mobile_no) ||
  has_proved_email(account) ||
  Boolean(account.email_id && !(await sends_texts()));

/** Sends a one-time code to the owner of an account, and gives what his screen says about it. */
export async function send_otp_sms(
  account: Account,
  purpose: CodePurpose,
  code: string,
  limits: Variables = {},
) {
  const [mobile, email] = [account.mobile_no ?? '', account.email_id ?? ''];
  const way = { ...(await WAYS[purpose](account)), ...limits };
  const delivery = await send_template('OTP', mobile, { OTP: code, EMAIL: email, ...way });
  const { sent, mail, detail } = delivery;
  if (!sent && !mail)
    log('auth', `${purpose} OTP not accepted by SMS gateway for user ${account.username}: ${detail}`);
  return { sms_sent: sent, words: where_it_went(delivery, msg_mask(mobile), msg_mask(email)) };
}
