/** Of a payment with the PIN that every new account once had. */
export const COMMON_PIN = 'Many shops have this PIN. Choose one that only you know.';

/**
 * Refusals of the signed-out screens that the app shows as they are: it has words of its own for their codes,
 * which would be wrong here.
 */
export const REFUSALS = {
  too_many_passwords: 'Too many wrong passwords. Please wait 15 minutes or use Forgot password.',
  too_many_codes: 'Too many wrong OTP attempts. Please request a new OTP.',
  too_many_wrong_codes:
    'Too many wrong codes today. Set a new password with Forgot password, then you can sign in at once.',
  code_expired: 'OTP expired. Please request a new OTP.',
  too_many_newcomers: 'So many people have registered today. Please come back tomorrow.',
  known_papers: 'An account with this PAN or Aadhaar already exists. Please sign in or contact support.',
} as const;

/**
 * What a refused sign-in gives only to somebody whose password is right, with words of its own: the address of his
 * own site, empty when he can sign in nowhere now.
 */
export type RightPassword = { site: string };
