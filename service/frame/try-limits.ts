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

// Used up first, and then the next ones count: they refuse only one of two that come at the same moment.
const AHEAD = { seconds: DAY, words: REFUSALS.same_moment };

/** After so many wrong guesses any code is dead. The limits below are for whoever asks for the next one. */
export const GUESSES_PER_CODE = 5;

const OFFICE_CAN =
  'Too many codes for mobile numbers today. You can go on tomorrow, or ask the office to do it.';

/**
 * How often somebody may be wrong about a password, a code or a PIN, and how many codes he may ask for. Each line says
 * what is counted, and by whose name, account, device or network. Whatever strangers can use up must not shut out the
 * owner:
 * - What is counted by a name or an account counts apart near the places where the account was in use lately.
 * - A device that the account knows counts for itself, where it was last and on each other line.
 * - Each line has a few tries of its own, for an owner with a new phone at a new place.
 * - Only who knows a password uses up what is counted under it, and a new one ends that.
 */
export const LIMITS = {
  // Wrong passwords at the sign-in. Those from a known device count against its own limit while that has room, all
  // others against the last three.
  /** By device, where it was last. */
  devicelogin: { most: 24, ...AHEAD },
  /** By device, on each other line. */
  awaylogin: { most: 4, ...AHEAD },
  /** By line and name, before it takes any of the next. */
  linelogin: { most: 2, ...AHEAD },
  /** Those of all lines together, by name. */
  linelogins: { most: 100, ...AHEAD },
  /** By network and name. */
  login: { most: 8, seconds: 900, forgiving: true, words: REFUSALS.too_many_here },
  /** By name, near one of the places where the account has signed in. It leaves the others some of the next ones. */
  homelogin: { most: 8, seconds: 1_800, forgiving: true, words: REFUSALS.too_many_passwords },
  /** By name. */
  loginfail: { most: 12, seconds: 1_800, forgiving: true, words: REFUSALS.too_many_passwords },
  /** By network. */
  loginnet: NETWORK,

  /** How often a right code takes one off the wrong passwords, codes and texts that its network shares, by account. */
  makesroom: { most: 1, seconds: DAY },

  // Codes to sign in, and others that a member asks for with his password. Whoever sits at his browser may find that
  // there, and guess for weeks: the wrong codes of a week open one account in three hundred. Texts cost money, also
  // those that somebody sends to himself.
  /** Sent, under the password. A right code gives its own back, for employees need one each time. */
  loginotp: { most: 8, seconds: HOUR, words: REFUSALS.too_many_sign_in_codes },
  /** Given back so, by account. */
  rightotp: { most: 30, seconds: DAY },
  /** Wrong in a day, under the password. */
  otpday: { most: 15, seconds: DAY, words: REFUSALS.too_many_wrong_codes },
  /** Wrong in a week, under the password. */
  otpweek: { most: 30, seconds: 7 * DAY, words: REFUSALS.too_many_wrong_codes },
  /** Wrong, by network. A known device is spared it. */
  otp: NETWORK,

  /**
   * Sent to an address that is to be confirmed, by account. A new password forgives none: it may be somebody else's, whose
   * mailbox would be full of them.
   */
  mailcodes: {
    most: 5,
    seconds: DAY,
    words: 'Several codes went to that address today. You can go on tomorrow.',
  },

  // The same codes to accounts that owe their fee: somebody may have hundreds, and use up the texts of all others.
  /** Sent, under the password. */
  newcomercodes: { most: 12, seconds: DAY, words: REFUSALS.too_many_sign_in_codes_today },
  /** Sent, by account. */
  newcomerday: { most: 36, seconds: DAY, words: REFUSALS.too_many_newcomer_codes },

  // Codes for a new password. Those that are asked for from a known device count as its wrong passwords do. The others
  // count by the typed name: by account, they would tell which number belongs to a name.
  /** Asked for, by device, where it was last. */
  deviceforgot: { most: 8, ...AHEAD },
  /** Asked for, by device, on each other line. */
  awayforgot: { most: 2, ...AHEAD },
  /** Asked for, by line and name, before it takes any of those that lines share. */
  lineforgot: { most: 1, ...AHEAD },
  /** Those of all lines together, by name. */
  lineforgots: { most: 40, ...AHEAD },
  /** Asked for, by network. */
  forgot: { most: 20, seconds: 900, words: REFUSALS.too_many_here },
  /** Asked for, by name, near one of the places where the account has signed in. */
  homeforgot: { most: 3, seconds: HOUR, words: REFUSALS.too_many_codes_for_password },
  /** Asked for, by name. */
  forgotu: { most: 4, seconds: HOUR, words: REFUSALS.too_many_codes_for_password },
  /** Wrong, by line and account, before it takes any of the next. */
  lineguess: { most: 3, ...AHEAD },
  /** Those of all lines together, by account. */
  lineguesses: { most: 100, ...AHEAD },
  /** Wrong, by device or account: new codes can be asked for all day, and each has five guesses. */
  forgotday: { most: 50, seconds: DAY, words: REFUSALS.too_many_codes_today },
  /** Wrong, by network. */
  forgotv: NETWORK,

  // How many of them leave by text although the caller need not be the owner. The others go by mail alone.
  /** By device, before it takes any of the next. */
  devicetexts: { most: 2, seconds: DAY },
  /** By account, apart for its devices and for where it was in use. */
  knowntexts: { most: 10, seconds: DAY },
  /** By network. */
  networktexts: { most: 30, seconds: DAY },
  /** Of all callers together. */
  strangertexts: { most: 1000, seconds: DAY },

  // New passwords. Each brings new codes, and texts cost money. Who knows neither the old one nor a code uses none up.
  /** Set with the old one, by account. */
  newpass: { most: 10, seconds: DAY },
  /** Set with a code, by account. */
  codepass: { most: 10, seconds: HOUR },
  /** Sent to members of his team, by their leader. */
  userreset: { most: 20, seconds: HOUR },

  // The password that a signed-in member repeats before a change. One limit for all changes, or each would bring new
  // guesses. "Forgot password" is left to the owner, and ends the session of whoever guesses here.
  /** Wrong, by account, under the password. */
  ownpass: {
    most: 5,
    seconds: 900,
    words: 'Too many wrong passwords. Choose a new one with Forgot password, or wait 15 minutes.',
  },
  /** The same in a day, for who has found the phone open. */
  ownpassday: {
    most: 20,
    seconds: DAY,
    words: 'Too many wrong passwords today. Sign out and choose a new one with Forgot password.',
  },

  // Texts that a member brings about with what costs him nothing. Beyond the last three limits it goes on without them.
  /** New mobiles and mail addresses, of which the old one is told, by account. */
  newcontact: { most: 5, seconds: DAY },
  /** News of a new PIN, by account. */
  pintext: { most: 5, seconds: DAY },
  /** Other news of the account, by account. */
  newstext: { most: 10, seconds: DAY },
  /** News of transfers, by who gives the money. */
  transfertext: { most: 60, seconds: DAY },

  // Codes that prove the mobile of somebody new. Each text costs money. Fifty people may register within an hour, on the
  // one wifi of a shop or hall.
  /** Sent, by network. Its thousands behind a carrier's address don't wait until tomorrow for one of them. */
  'regotp-ip': { most: 80, seconds: HOUR, words: REFUSALS.too_many_newcomers_here },
  /** Sent, by number. */
  'regotp-mob': { most: 3, seconds: HOUR, words: REFUSALS.too_many_codes_sent },
  /** Sent, of all callers together. */
  'regotp-all': { most: 600, seconds: DAY, words: REFUSALS.too_many_newcomers_today },
  /** The first of each network, which leave whatever others have used up of the two before. */
  firstregotp: { most: 4, seconds: DAY },
  /** The same for its neighbourhood: a company may have thousands of networks there, and so may a carrier's phones. */
  firstsnearby: { most: 200, seconds: DAY },
  /** Those to one number from there, or a single machine would fill somebody's phone with our texts. */
  firstsfornumber: { most: 6, seconds: DAY },
  /** Wrong, by network. */
  'regchk-ip': NETWORK,
  /**
   * Wrong ones of everybody, members too. They refuse nobody: beyond them codes have six digits in place of four, or
   * somebody with many addresses or accounts would soon guess one, and open a shopkeeper's account under himself.
   */
  regwrong: { most: 50, seconds: DAY },

  // Accounts that are registered with a right one.
  /** Asked for, by number. */
  register: { most: 5, seconds: HOUR },
  /** Made, of all callers together. */
  'register-day': {
    most: 400,
    seconds: DAY,
    words: 'So many people have registered today that no more can. Please come back tomorrow.',
  },

  // Codes to whoever holds a number that a member writes into an account, his own or one of his team. A distributor may
  // have twenty new shops at one table.
  /** Sent, by the member. */
  holdercodes: { most: 100, seconds: DAY, words: OFFICE_CAN },
  /** Wrong, by the member. */
  holderguess: { most: 20, seconds: DAY, words: OFFICE_CAN },

  // Codes of an Aadhaar. Each step is a paid call to the provider, who counts wrong codes by himself.
  /** Captchas, by account. */
  kyccap: { most: 10, seconds: 900 },
  /** Codes that are sent, by account. */
  kycotp: { most: 8, seconds: 900 },
  /** Codes that are typed, by account. */
  kycv: { most: 10, seconds: 900 },
  /** Each in a calendar day. Nobody proves more than one identity, and a code goes to the holder of any Aadhaar. */
  kycday: {
    most: 20,
    seconds: DAY,
    words: 'Too many tries today. You can go on tomorrow, or upload your documents now.',
  },

  // Wrong PINs. Who pays all day mistypes now and then, so a right one clears the short limit; the other two are for
  // whoever guesses in between: every fourth PIN is a date. A new PIN ends all three, and payments by fingerprint go on
  // meanwhile.
  /** In a quarter of an hour, by account. */
  pin: {
    most: 5,
    seconds: 900,
    forgiving: true,
    words: 'Too many wrong PINs. Choose a new PIN to go on now, or wait 15 minutes.',
  },
  /** In a day, by account. */
  pinday: {
    most: 30,
    seconds: DAY,
    words: 'Too many wrong PINs today. Choose a new PIN to go on now, or ask the office for one.',
  },
  /** In a week, by account. */
  pinweek: {
    most: 60,
    seconds: 7 * DAY,
    words: 'Too many wrong PINs this week. Choose a new PIN to go on now, or ask the office for one.',
  },
  /** Those of a day that nobody need hear of, by account. */
  pinslips: { most: 9, seconds: DAY },
  /** How often its owner is told of the next ones. */
  pinnews: { most: 1, seconds: DAY },
  /** Wrong codes for a new PIN, by account. */
  pincodes: {
    most: 30,
    seconds: 7 * DAY,
    words:
      'Too many wrong codes this week. Sign out and choose a new password with Forgot password, or ask the office for a new PIN.',
  },
  /** How often a new password forgives those codes where the one for it went by mail too, by account. */
  codesforgiven: { most: 1, seconds: 7 * DAY },

  // Partners' API keys. Nobody guesses one: this is for programs that go on calling with an old key, or from a server that
  // is not listed. Who calls with the right one from a listed address is never refused for them.
  /** Refused, by network. */
  pfail: {
    most: 20,
    seconds: 600,
    words: 'Too many wrong attempts from this IP address. Try again in a few minutes.',
  },
} satisfies Record<string, Limit>;
