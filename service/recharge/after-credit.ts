import type { AfterCredit } from '../wallet/top-ups/credit.ts';

/** Follows every credit of a top-up, whichever path made it. */
export const rpay_after_credit: AfterCredit = async () => {};
