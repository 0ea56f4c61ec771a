// Words that several screens of the administration share.

/** A value, or "-" where there is none. */
export function orDash(value: unknown) {
  const text = String(value ?? '');
  return text.trim() ? text : '-';
}

export const yesNo = (value: unknown) =>
  value === 1 || value === true || ['YES', 'Yes', 'yes', '1'].includes(value as string) ? 'Yes' : 'No';
