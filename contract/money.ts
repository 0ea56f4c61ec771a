// Money is counted in whole paise. Rupees exist only as text, at the edges:
// 1.005 × 100 is not 100.5 in binary, and a ledger forgives no paisa.

declare const paise_brand: unique symbol;

/** A whole number of paise; only the functions of this file make one. */
export type Paise = number & { readonly [paise_brand]: true };

/** A plan's rate in ten-thousandths: 2.5 (percent or rupees) is 25000. */
export type Rate = number & { readonly [paise_brand]: 'rate' };

const DECIMAL = /^([+-]?)(\d*)(?:\.(\d*))?(?:e([+-]?\d{1,3}))?$/i;

/** No amount is longer. Strangers send some, and reading those takes time. */
const LONGEST = 60;

/** Reads a decimal text or number exactly, times 10 to the power of `digits`, halves away from zero. */
function scaled(value: unknown, digits: number): number | null {
  if (typeof value !== 'string' && typeof value !== 'number') return null;
  const text = String(value).trim();
  const parts = text.length > LONGEST ? null : DECIMAL.exec(text);
  if (!parts || `${parts[2]}${parts[3] ?? ''}` === '') return null;
  const [, sign, whole = '', fraction = '', exponent = '0'] = parts;
  const shift = digits + Number(exponent) - fraction.length;
  const mantissa = BigInt(sign + whole + fraction);
  const result = Number(
    shift >= 0 ? mantissa * 10n ** BigInt(shift) : divided(mantissa, 10n ** BigInt(-shift)),
  );
  return Number.isSafeInteger(result) ? result : null;
}

/** Rounds halves away from zero. */
function divided(number: bigint, by: bigint): bigint {
  const half = number < 0n ? -by : by;
  return (number * 2n + half) / (by * 2n);
}

function checked(amount: number): Paise {
  if (!Number.isSafeInteger(amount)) throw new RangeError(`Not an amount: ${amount}`);
  return amount as Paise;
}

/** Rupees (text of the database or the wire, or a number) as paise; throws for anything else. */
export function paise(rupees: unknown): Paise {
  const amount = maybe_paise(rupees);
  if (amount === null) throw new RangeError(`Not an amount: ${String(rupees)}`);
  return amount;
}

/** The same for values that may be missing or no number: those give null. */
export const maybe_paise = (rupees: unknown): Paise | null => scaled(rupees, 2) as Paise | null;

export const NOTHING = 0 as Paise;
export const plus = (...amounts: Paise[]): Paise =>
  checked(amounts.reduce<number>((sum, one) => sum + one, 0));
export const minus = (from: Paise, amount: Paise): Paise => checked(from - amount);
export const times = (amount: Paise, pieces: number): Paise => checked(amount * pieces);

/** "199.00": how amounts stand in answers and in the database. */
export function rupees(amount: Paise): string {
  const size = Math.abs(amount);
  return `${amount < 0 ? '-' : ''}${Math.floor(size / 100)}.${String(size % 100).padStart(2, '0')}`;
}

/** "199" or "199.5": how amounts stand in remarks, which other places read back. */
export const short_rupees = (amount: Paise): string => String(Number(rupees(amount)));

/** Any value as an amount text; what is no number reads "0.00". */
export const money = (value: unknown): string => rupees(maybe_paise(value) ?? NOTHING);

/** A rate column of a plan; a missing one is 0. */
export const rate = (value: unknown): Rate => (scaled(value, 4) ?? 0) as Rate;

/** A percentage of an amount. */
export const percent_of = (amount: Paise, percent: Rate): Paise =>
  checked(Number(divided(BigInt(amount) * BigInt(percent), 1_000_000n)));

/** A share of a percentage of an amount, rounded once. */
export const share_of_percent = (amount: Paise, percent: Rate, share: Rate): Paise =>
  checked(Number(divided(BigInt(amount) * BigInt(percent) * BigInt(share), 1_000_000n ** 2n)));

/** A flat rate: as many rupees, whatever the amount. */
export const flat = (value: Rate): Paise => checked(Number(divided(BigInt(value), 100n)));
