import { REFUSALS } from '../../contract/refusals.ts';
import { calls_counted, throttle, throttle_clear, too_many, uncount, within_limit } from './limits.ts';

const HOUR = 3_600;
const DAY = 24 * HOUR;

type Limit = {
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
const LIMITS = {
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
  // Wrong ones of all callers together. They refuse nobody: beyond them codes have six digits in place of four, or somebody
  // with many addresses would soon guess one, and register a shopkeeper under himself.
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

/** After so many wrong guesses a code is dead. */
export const GUESSES_PER_CODE = 5;

/** A limit, and whose it is: a network, a typed name, or the number of an account or device. */
export type Count = readonly [limit: keyof typeof LIMITS, whose: string | number];

const key = ([limit, whose]: Count) => `${limit}:${whose}`;

/** Counts a call, such as one that sends a code, and refuses the one too many. */
export async function count(...one: Count): Promise<void> {
  const { most, seconds, words }: Limit = LIMITS[one[0]];
  await throttle(key(one), most, seconds, words);
}

/** Counts what is left out beyond its limit, and refuses nobody. */
export function may_go_on(...one: Count): Promise<boolean> {
  const { most, seconds } = LIMITS[one[0]];
  return within_limit(key(one), most, seconds);
}

/** Gives back a call that was counted. */
export const give_back = (...one: Count): Promise<number> => uncount([key(one)], []);

/** Whether the next one would pass all of these. */
export async function have_room(...counts: Count[]): Promise<boolean> {
  const calls = await calls_counted(...counts.map(key));
  return counts.every(([limit], at) => calls[at]! < LIMITS[limit].most);
}

/** Forgives what was counted, for whoever has a new password or PIN. */
export const forgive = (...counts: Count[]): Promise<number> => throttle_clear(...counts.map(key));

/**
 * Whether what somebody typed is right. The try is counted before it is compared: those that arrive together would
 * otherwise all be compared before the first one counts. A right one takes back its own count and no other, and so does
 * one that was never compared.
 */
export async function right_try(counts: readonly Count[], compare: () => Promise<boolean>): Promise<boolean> {
  const counted: Count[] = [];
  let right: boolean | undefined;
  try {
    for (const one of counts) {
      await count(...one);
      counted.push(one);
    }
    right = await compare();
    return right;
  } finally {
    const forgiven = counted.filter(([limit]) => right && 'forgiving' in LIMITS[limit]);
    if (right !== false && counted.length > 0) await uncount(counted.map(key), forgiven.map(key));
  }
}

/** Refuses where a limit is used up, and gives those that a right one clears. */
export async function pass_limits(counts: readonly Count[]): Promise<Count[]> {
  const calls = await calls_counted(...counts.map(key));
  for (const [at, [limit]] of counts.entries()) {
    const { most, words }: Limit = LIMITS[limit];
    if (calls[at]! >= most) throw too_many(words);
  }
  return counts.filter(([limit], at) => calls[at]! > 0 && 'forgiving' in LIMITS[limit]);
}

/**
 * The same for what is nearly always right and compared in no time, like the PIN of every sale: it writes only where
 * one was wrong. Whoever is shut out is refused before the comparison, so that not even the time tells him how it ended.
 * Many that arrive together may all get past that, so a right one has to pass the limits again, in one line with the
 * wrong ones that count.
 */
export async function right_or_count(
  counts: readonly Count[],
  compare: () => Promise<boolean>,
): Promise<boolean> {
  await pass_limits(counts);
  if (!(await compare())) {
    for (const one of counts) await count(...one);
    return false;
  }
  const forgiven = await pass_limits(counts);
  if (forgiven.length > 0) await forgive(...forgiven);
  return true;
}
