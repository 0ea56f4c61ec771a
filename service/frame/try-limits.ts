import { REFUSALS } from '../../contract/refusals.ts';

const [QUARTER, HOUR, DAY] = [900, 3_600, 86_400];

export type Limit = {
  most: number;
  seconds: number;
  /** A right one forgives the wrong ones before it. */
  forgiving?: true;
  /** The refusal, where waiting is not the only way out. */
  words?: string;
};

/**
 * How often somebody may be wrong, or ask for a code. "By caller" is by the device that the account trusts, when he shows
 * its token; else by the account as seen from his network, so that strangers elsewhere use up nothing of its owner's.
 */
export const LIMITS = {
  /** Wrong passwords at the sign-in, by caller. A new one begins afresh. */
  login: { most: 8, seconds: QUARTER, forgiving: true, words: REFUSALS.too_many_passwords },
  /** Wrong passwords and sign-in codes of all names, by network. Trusted devices are spared it. */
  guess: { most: 200, seconds: QUARTER },
  /** Sign-in codes sent, by account. */
  loginotp: { most: 8, seconds: HOUR },
  /** Wrong sign-in codes, by account. */
  otpday: { most: 10, seconds: DAY, words: REFUSALS.too_many_wrong_codes },

  /** Codes for a new password asked for, by caller. */
  forgotu: { most: 4, seconds: HOUR },
  /** The same of all names, by network. */
  forgot: { most: 20, seconds: QUARTER },
  /** Wrong codes for a new password, by caller. */
  forgotday: { most: 20, seconds: DAY, forgiving: true },
  /** The same of all names, by network. */
  forgotv: { most: 20, seconds: QUARTER },

  /** Wrong passwords of somebody signed in, by account. */
  ownpass: { most: 5, seconds: QUARTER },
  /** New mobiles and mail addresses of his own, by account. The old one is told of each, and may be a stranger's. */
  newcontact: { most: 5, seconds: DAY },
  /** Wrong PINs, by account. */
  pin: { most: 5, seconds: QUARTER, forgiving: true },
  /** The same in a day. */
  pinday: { most: 30, seconds: DAY, words: 'Too many wrong PINs today. Choose a new PIN to go on now.' },

  /** Codes to new numbers, by network: fifty people may register within an hour on the wifi of one hall. */
  'regotp-ip': { most: 60, seconds: HOUR },
  /** The same, by number. */
  'regotp-mob': { most: 3, seconds: HOUR },
  /** The same of everybody, by day. */
  'regotp-all': { most: 3_000, seconds: DAY, words: REFUSALS.too_many_newcomers },
  /** Accounts made by everybody, by day. */
  'register-day': { most: 2_000, seconds: DAY, words: REFUSALS.too_many_newcomers },
} satisfies Record<string, Limit>;
