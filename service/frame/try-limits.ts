import { REFUSALS } from '../../contract/refusals.ts';

const HOUR = 3_600;
const DAY = 24 * HOUR;

export type Limit = {
  most: number;
  seconds: number;
  /** A right one forgives the wrong ones before it. Only where that gives a thief nothing. */
  forgiving?: true;
  /** The refusal, where waiting is not the only way out. */
  words?: string;
};

// Thousands of phones share one address of a carrier, so a whole network may be wrong often. What protects an account
// are its own limits; these keep one caller from trying one password, or one code, on all accounts.
const NETWORK = { most: 200, seconds: 900, words: REFUSALS.too_many_here };

const OFFICE_CAN =
  'Too many codes for mobile numbers today. You can go on tomorrow, or ask the office to do it.';

/**
 * How often somebody may be wrong about a password, a code or a PIN, and how many codes he may ask for. Whatever
 * strangers can use up must not shut out the owner:
 * - What is counted by a name or an account counts apart near the places where the account was in use lately.
 * - A device that the account knows counts for itself, where it was last and on each other line.
 * - Only who knows a password uses up what is counted under it, and a new one ends that.
 */
export const LIMITS = {
  // Wrong passwords at the sign-in. From a known device: where it was last, and on each other line.
  devicelogin: { most: 24, seconds: DAY },
  awaylogin: { most: 4, seconds: DAY },
  // From any other, or once that is used up: by network and name, by name, and by network.
  login: { most: 8, seconds: 900, forgiving: true, words: REFUSALS.too_many_here },
  loginfail: { most: 12, seconds: 1_800, forgiving: true, words: REFUSALS.too_many_passwords },
  loginnet: NETWORK,

  // Codes to sign in, under the password. Its owner's browser tells it to whoever sits there, who may guess for weeks:
  // the wrong ones of a week open one account in three hundred.
  loginotp: { most: 8, seconds: HOUR, words: REFUSALS.too_many_sign_in_codes },
  otpday: { most: 15, seconds: DAY, words: REFUSALS.too_many_wrong_codes },
  otpweek: { most: 30, seconds: 7 * DAY, words: REFUSALS.too_many_wrong_codes },
  // Wrong ones by network, without a known device.
  otp: NETWORK,
  // A right one gives back what was counted when it was sent, so often: employees need one each time. Texts cost money,
  // also those that somebody sends to himself.
  rightotp: { most: 30, seconds: DAY },
  // Codes to an account that owes its fee, also by account: somebody may have hundreds, and use up the texts of all others.
  // A new password ends the first.
  newcomercodes: { most: 12, seconds: DAY, words: REFUSALS.too_many_sign_in_codes },
  newcomerday: { most: 36, seconds: DAY, words: REFUSALS.too_many_newcomer_codes },

  // Codes for a new password that are asked for: from a known device, as above, or by network and by typed name. By
  // account, they would tell which number belongs to a name.
  deviceforgot: { most: 8, seconds: DAY },
  awayforgot: { most: 2, seconds: DAY },
  forgot: { most: 20, seconds: 900, words: REFUSALS.too_many_here },
  forgotu: { most: 4, seconds: HOUR, words: REFUSALS.too_many_codes_sent },
  // Wrong ones: from a known device, or by account and by network. Without these, five guesses at each code would open
  // every twentieth account within a day.
  forgotday: { most: 50, seconds: DAY, words: REFUSALS.too_many_codes_today },
  forgotv: NETWORK,
  // Those that leave by text although the caller need not be the owner: by account, apart for its devices and for where it
  // was in use, then by network, and of all callers together. The others go by mail alone.
  knowntexts: { most: 10, seconds: DAY },
  networktexts: { most: 30, seconds: DAY },
  strangertexts: { most: 1000, seconds: DAY },

  // New passwords, by account: those that a member sets with the old one, and those that he sets with a code. Each brings
  // new codes, and texts cost money. Who knows neither the old one nor the code uses none up.
  newpass: { most: 10, seconds: DAY },
  codepass: { most: 10, seconds: HOUR },

  // The password that a signed-in member repeats before a change, by account. One limit for all changes, or each would
  // bring new guesses, and one of a day for who has found the phone open. "Forgot password" is left to the owner, and
  // ends the session of whoever guesses here.
  ownpass: {
    most: 5,
    seconds: 900,
    words: 'Too many wrong passwords. Choose a new one with Forgot password, or wait 15 minutes.',
  },
  ownpassday: {
    most: 20,
    seconds: DAY,
    words: 'Too many wrong passwords today. Sign out and choose a new one with Forgot password.',
  },

  // Texts that a member brings about with what costs him nothing, by account: a new mobile or mail, which the old one is
  // told, new PINs, other news of his account and transfers. All but the first go on without the text.
  newcontact: { most: 5, seconds: DAY },
  pintext: { most: 5, seconds: DAY },
  newstext: { most: 10, seconds: DAY },
  transfertext: { most: 60, seconds: HOUR },

  // Codes that prove the mobile of somebody new: those that are sent, by network, by number and of all callers together,
  // since each text costs money, and wrong ones by network. The first on each line leave whatever others have used up of
  // the second and third. Then the accounts that are asked for with a right one, by network and by number, and those that
  // are made. A distributor registers his new shops together, on one wifi.
  'regotp-ip': { most: 20, seconds: HOUR, words: REFUSALS.too_many_newcomers_here },
  'regotp-mob': { most: 3, seconds: HOUR, words: REFUSALS.too_many_codes_sent },
  firstregotp: { most: 2, seconds: DAY },
  'regotp-all': { most: 600, seconds: DAY, words: REFUSALS.too_many_newcomers_today },
  'regchk-ip': { most: 40, seconds: HOUR, words: REFUSALS.too_many_newcomers_here },
  // Wrong ones of everybody, members too. They refuse nobody: beyond them codes have six digits in place of four, or somebody
  // with many addresses or accounts would soon guess one, and open a shopkeeper's account under himself.
  regwrong: { most: 50, seconds: DAY },
  'register-ip': { most: 20, seconds: HOUR, words: REFUSALS.too_many_newcomers_here },
  register: { most: 5, seconds: HOUR },
  'register-day': { most: 400, seconds: DAY },

  // Codes to whoever holds a number that a member writes into an account, his own or one of his team: those that are sent
  // and wrong ones, by the member. A distributor may have twenty new shops at one table.
  holdercodes: { most: 100, seconds: DAY, words: OFFICE_CAN },
  holderguess: { most: 20, seconds: DAY, words: OFFICE_CAN },

  // Codes of an Aadhaar, by account: captchas, codes that are sent and codes that are typed. Each is a paid call to the
  // provider, who counts wrong ones by himself.
  kyccap: { most: 10, seconds: 900 },
  kycotp: { most: 8, seconds: 900 },
  kycv: { most: 10, seconds: 900 },
  // Of each in a calendar day. Nobody proves more than one identity, and a code goes to the holder of any Aadhaar typed.
  kycday: {
    most: 20,
    seconds: DAY,
    words: 'Too many tries today. You can go on tomorrow, or upload your documents now.',
  },

  // Wrong PINs, by account. Who pays all day mistypes now and then, so a right one clears the short limit; those of a day
  // and a week are for whoever guesses in between: every fourth PIN is a date. A new PIN ends all three, and payments by
  // fingerprint go on meanwhile.
  pin: {
    most: 5,
    seconds: 900,
    forgiving: true,
    words: 'Too many wrong PINs. Choose a new PIN to go on now, or wait 15 minutes.',
  },
  pinday: {
    most: 30,
    seconds: DAY,
    words: 'Too many wrong PINs today. Choose a new PIN to go on now, or ask the office for one.',
  },
  pinweek: {
    most: 60,
    seconds: 7 * DAY,
    words: 'Too many wrong PINs this week. Choose a new PIN to go on now, or ask the office for one.',
  },
  // Wrong ones of a day that nobody need hear of. At the next one the owner is told, once a day.
  pinslips: { most: 9, seconds: DAY },
  pinnews: { most: 1, seconds: DAY },
  // Wrong codes for a new one, by account.
  pincodes: {
    most: 30,
    seconds: 7 * DAY,
    words: 'Too many wrong codes this week. Please ask the office for a new PIN.',
  },
} satisfies Record<string, Limit>;
