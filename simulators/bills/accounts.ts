const NAMES = ['Asha Patil', 'Ramesh Yadav', 'Farida Shaikh', 'Gurpreet Singh', 'Meena Iyer'];

const day = (from_now: number) => new Date(Date.now() + from_now * 86_400_000).toISOString().slice(0, 10);

/** Every account has a bill, unless it ends in 90. */
export const bill_of = (account: string) =>
  account.trim().endsWith('90')
    ? undefined
    : { name: NAMES[(Number(account.slice(-2)) || 0) % NAMES.length]!, issued: day(-6), due: day(9) };
