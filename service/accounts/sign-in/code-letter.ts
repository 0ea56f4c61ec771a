import { type Account, has_proved_email } from '../../frame/account.ts';
import { log } from '../../frame/log.ts';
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
 * find out. Without a device of the account he may be a thief who has typed that address.
 */
const gets_mail_at_last = async (account: Account): Promise<boolean> =>
  !account.mobile_no || (await find_device(account)) !== undefined;

/** The texts that say what a code is for. */
const TEXTS = { pin: 'PIN_OTP', reset: 'PASSWORD_OTP' } as const;

/** How a code leaves, if not by text alone. */
const WAYS: Record<CodePurpose, (account: Account) => Variables | Promise<Variables>> = {
  login: async (account) => ({
    _mail: has_proved_email(account) ? 'always' : (await gets_mail_at_last(account)) ? 'unsent' : '',
  }),
  // Where somebody sits at the open app, the owner's mails are often open beside it.
  pin: () => ({ _text: TEXTS.pin }),
  email: () => ({ _only: 'mail', _mail: 'always' }),
  reset: (account) => ({ _text: TEXTS.reset, _mail: has_proved_email(account) ? 'always' : '' }),
};

/**
 * How the owner hears of what his code has changed. The phone that showed it has read what it was for, and a second text
 * would tell it nothing; but the code may have been read in his mails, or have come in a text that says less.
 */
export async function way_after_code(account: Account, purpose: keyof typeof TEXTS): Promise<Variables> {
  const was_mailed = purpose === 'reset' && has_proved_email(account);
  return !was_mailed && (await goes_in_place_of('OTP', TEXTS[purpose])) ? { _only: 'mail' } : {};
}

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
