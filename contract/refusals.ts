/** Of a payment with the PIN that every new account once had. */
export const COMMON_PIN = 'Many shops have this PIN. Choose one that only you know.';

/** Texts may be late, and somebody asks again and again. Or it was not he. */
const too_many_sign_in_codes = (next: string) =>
  `Too many sign-in codes. If you asked for them, you can get the next one ${next}. If not, somebody knows your password: set a new one with Forgot password, then you can sign in at once.`;

/**
 * Refusals of the signed-out screens that the app shows as they are: it has words of its own for their codes,
 * which would be wrong here.
 */
export const REFUSALS = {
  too_many_passwords:
    'Too many wrong passwords. Use another network, such as mobile data in place of wifi, or Forgot password, or wait 30 minutes.',
  too_many_codes: 'Too many wrong OTP attempts. Please request a new OTP.',
  too_many_sign_in_codes: too_many_sign_in_codes('in an hour'),
  too_many_sign_in_codes_today: too_many_sign_in_codes('tomorrow'),
  too_many_wrong_codes:
    'Too many wrong codes. If you did not type them, somebody knows your password. Set a new one with Forgot password, then you can sign in at once.',
  too_many_codes_today:
    'Too many wrong codes for this account today. It works again tomorrow, or now from another network, such as mobile data in place of wifi. If not, contact support.',
  too_many_newcomer_codes:
    'Many codes were sent for this account today. You can sign in again tomorrow; contact support if you need it sooner.',
  too_many_codes_sent:
    'Several codes were sent already. The newest one works for a few minutes; you can ask for another in an hour.',
  too_many_codes_for_password:
    'Several codes were sent already. The newest one works for a few minutes; you can ask for another in an hour, or now from another network, such as mobile data in place of wifi.',
  too_many_here:
    'Too many tries came from your network. Use another one, such as mobile data in place of wifi, or wait 15 minutes.',
  same_moment: 'Somebody else tried this at the same moment. Please try again.',
  too_many_newcomers_here:
    'Many people have registered from your network just now. Use another one, such as mobile data in place of wifi, or wait an hour.',
  too_many_newcomers_today:
    'Too many codes were asked for today. Use another network, such as mobile data in place of wifi, or try again tomorrow.',
  code_expired: 'OTP expired. Please request a new OTP.',
  known_email:
    'Another account has confirmed this email address. Sign in there, or register with another address.',
  known_papers: 'An account with this PAN or Aadhaar already exists. Please sign in or contact support.',
} as const;

/**
 * What a refused sign-in gives only to somebody whose password is right, with words of its own: the address of his
 * own site, empty when he can sign in nowhere now.
 */
export type RightPassword = { site: string };
