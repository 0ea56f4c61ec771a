/** What a tap opens: one of the offered pages, or an address that is typed. */
export type Link = { to: string; typed: boolean };
export type Targets = readonly (readonly [to: string, label: string])[];

export const NO_LINK: Link = { to: '', typed: false };

/** A field's own `maxLength` counts a face such as 🙂 twice. */
export const fitted = (typed: string, most: number) => Array.from(typed).slice(0, most).join('');

export const addressesIn = (typed: string) =>
  typed.split(/[\s,;]+/).filter((piece) => /^[^@]+@[^@]+\.[^@]+$/.test(piece));
