/** What the operators sell, by the look-up service's operator code: price, validity, benefits. */
type PlanRow = readonly [rs: string, validity: string, desc: string];
/**
 * Maps a category's heading to its plans. Categories differ between books and may be empty, so a
 * reader must not count on a certain one being there.
 */
type PlanBook = Readonly<Record<string, readonly PlanRow[]>>;

/**
 * One list shared by the AIRTEL, VI, JIO and BSNL books, so a change here shows in all four. The
 * price is what the customer pays and the text names the smaller credit: 100 buys Rs 81.75.
 * "Unlimited" stands where other rows have a number of days.
 */
const TALKTIME: readonly PlanRow[] = [
  ['10', 'Unlimited', 'Talktime: Rs 7.47'],
  ['20', 'Unlimited', 'Talktime: Rs 14.95'],
  ['50', 'Unlimited', 'Talktime: Rs 39.37'],
  ['100', 'Unlimited', 'Talktime: Rs 81.75'],
  ['500', 'Unlimited', 'Talktime: Rs 423.73'],
];

/**
 * Shared by AIRTEL, VI and JIO; the two BSNL books have no such category. Data, minutes and SMS
 * count for the whole validity, not for each day.
 */
const ROAMING: readonly PlanRow[] = [
  ['649', '1 Day', 'International roaming: 500 MB data, 100 minutes calls, 10 SMS'],
  ['2998', '10 Days', 'International roaming: 5 GB data, 250 minutes calls, 100 SMS'],
  ['3998', '30 Days', 'International roaming: 12 GB data, unlimited incoming calls, 100 SMS'],
];

/**
 * Within each category the rows rise by price. A price names a plan only together with its book:
 * 199 is in both AIRTEL and VI, with 100 SMS a day in one and 300 SMS in all in the other.
 */
const AIRTEL: PlanBook = {
  Popular: [
    ['199', '28 Days', '2 GB data, unlimited calls, 100 SMS a day'],
    ['299', '28 Days', '1 GB/day, unlimited calls, 100 SMS a day'],
    ['349', '28 Days', '1.5 GB/day, unlimited calls, 100 SMS a day'],
    ['409', '28 Days', '2.5 GB/day, unlimited 5G data, unlimited calls, 100 SMS a day'],
    ['579', '56 Days', '1.5 GB/day, unlimited calls, 100 SMS a day'],
    ['859', '84 Days', '1.5 GB/day, unlimited calls, 100 SMS a day'],
    ['979', '84 Days', '2 GB/day, unlimited 5G data, unlimited calls, 100 SMS a day'],
  ],
  Data: [
    ['22', '1 Day', '1 GB data'],
    ['33', '1 Day', '2 GB data'],
    ['77', '7 Days', '5 GB data'],
    ['121', '30 Days', '6 GB data'],
    ['361', '30 Days', '50 GB data'],
  ],
  Talktime: TALKTIME,
  Annual: [
    ['1849', '365 Days', 'Unlimited calls, 3600 SMS'],
    ['2249', '365 Days', '30 GB data, unlimited calls, 3600 SMS'],
    ['3599', '365 Days', '2 GB/day, unlimited 5G data, unlimited calls, 100 SMS a day'],
  ],
  Roaming: ROAMING,
};

/**
 * "First recharge" is there without any plans, so whatever walks through a book has to cope with
 * an empty category.
 */
const VI: PlanBook = {
  Popular: [
    ['199', '28 Days', '2 GB data, unlimited calls, 300 SMS'],
    ['299', '28 Days', '1 GB/day, unlimited calls, 100 SMS a day'],
    ['349', '28 Days', '1.5 GB/day, weekend data rollover, unlimited calls, 100 SMS a day'],
    ['365', '28 Days', '2 GB/day, data unlimited from midnight to noon, unlimited calls, 100 SMS a day'],
    ['579', '56 Days', '1.5 GB/day, weekend data rollover, unlimited calls, 100 SMS a day'],
    ['859', '84 Days', '1.5 GB/day, weekend data rollover, unlimited calls, 100 SMS a day'],
  ],
  Data: [
    ['23', '1 Day', '1.2 GB data'],
    ['69', '7 Days', '3 GB data'],
    ['145', '28 Days', '9 GB data'],
  ],
  Talktime: TALKTIME,
  Annual: [
    ['1999', '365 Days', '24 GB data, unlimited calls, 3600 SMS'],
    ['3499', '365 Days', '1.5 GB/day, unlimited calls, 100 SMS a day'],
  ],
  Roaming: ROAMING,
  'First recharge': [],
};

/**
 * Validity is not always in days, as the plan for 11 lasts "1 Hour", and a higher price does not
 * mean a longer one: 189 lasts 28 days, 239 only 22. "Annual" is a heading and no promise of 365
 * days, since 1748 lasts 336.
 */
const JIO: PlanBook = {
  Popular: [
    ['189', '28 Days', '2 GB data, unlimited calls, 300 SMS'],
    ['239', '22 Days', '1.5 GB/day, unlimited calls, 100 SMS a day'],
    ['299', '28 Days', '1.5 GB/day, unlimited calls, 100 SMS a day'],
    ['349', '28 Days', '2 GB/day, unlimited 5G data, unlimited calls, 100 SMS a day'],
    ['449', '28 Days', '3 GB/day, unlimited 5G data, unlimited calls, 100 SMS a day'],
    ['799', '84 Days', '1.5 GB/day, unlimited calls, 100 SMS a day'],
    ['859', '84 Days', '2 GB/day, unlimited 5G data, unlimited calls, 100 SMS a day'],
  ],
  Data: [
    ['11', '1 Hour', '10 GB data'],
    ['19', '1 Day', '1 GB data'],
    ['69', '7 Days', '6 GB data'],
    ['139', '7 Days', '12 GB data'],
    ['219', '30 Days', '30 GB data'],
  ],
  Talktime: TALKTIME,
  Annual: [
    ['1748', '336 Days', 'Unlimited calls, 3600 SMS'],
    ['3599', '365 Days', '2.5 GB/day, unlimited 5G data, unlimited calls, 100 SMS a day'],
  ],
  Roaming: ROAMING,
};

/**
 * Has neither a data nor a roaming category. Benefits can end before the validity does: the plan
 * for 197 lasts 54 days, but its daily 2 GB only 15.
 */
const BSNL: PlanBook = {
  Popular: [
    ['107', '28 Days', '3 GB data, 200 minutes calls'],
    ['147', '25 Days', '5 GB data, unlimited calls'],
    ['197', '54 Days', '2 GB/day for 15 days, unlimited calls, 100 SMS a day'],
    ['347', '50 Days', '2 GB/day, unlimited calls, 100 SMS a day'],
  ],
  Talktime: TALKTIME,
  Annual: [['1515', '365 Days', '2 GB/day data']],
};

/**
 * A book of its own under another operator code. Both BSNL books have an "Annual" category with
 * different plans, so 1515 is found only under code 4 and 2399 only under code 5.
 */
const BSNL_SPECIAL: PlanBook = {
  'Special tariff': [
    ['16', '1 Day', '2 GB data'],
    ['58', '7 Days', '2 GB/day data'],
    ['98', '18 Days', '2 GB/day data'],
    ['151', '30 Days', '40 GB data'],
    ['229', '30 Days', '2 GB/day, unlimited calls, 100 SMS a day'],
    ['599', '84 Days', '3 GB/day, unlimited calls, 100 SMS a day'],
  ],
  Annual: [['2399', '395 Days', '2 GB/day, unlimited calls, 100 SMS a day']],
};

/**
 * Number keys become strings, so 2 and "2" reach the same book, and any other code gives
 * undefined. Listing the books goes by ascending code, 2, 4, 5, 11, 23, and not in the order
 * written here.
 */
export const PLAN_BOOKS: Readonly<Record<string, PlanBook>> = {
  2: AIRTEL,
  23: VI,
  11: JIO,
  4: BSNL,
  5: BSNL_SPECIAL,
};

/** Offers for one number; the service writes a city's name where the number belongs. */
export const NUMBER_OFFERS: readonly PlanRow[] = [
  ['179', '28 Days', 'Only for Kolkata: 2 GB data, unlimited calls for 28 days'],
  ['265', '28 Days', 'Only for Kolkata: 1 GB/day and unlimited calls for 28 days'],
  ['719', '84 Days', 'Kolkata gets 1.5 GB/day and unlimited calls for 84 days'],
];
