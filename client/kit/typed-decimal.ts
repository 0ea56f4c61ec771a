/** What can be part of a number with a decimal point; the rest is dropped while it is typed. */
export const typedDecimal = (typed: string) => typed.replace(/[^\d.]/g, '');
