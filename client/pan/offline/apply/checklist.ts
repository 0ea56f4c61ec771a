import type { Draft } from './draft.ts';
import { asksFor, fieldsOf, GROUPS, type Group } from './fields.ts';

export type Missing = { name: string; text: string };

const UPLOADS = [
  ['photo', 'Photo (upload)'],
  ['signature', 'Signature (upload)'],
  ['documents_pdf', 'Documents PDF (upload)'],
] as const;

/** What is still missing, how much of the whole is there, and the step that the member is at. */
export function checklist({ f, files, tab, edit }: Draft) {
  const fields = (Object.keys(GROUPS) as Group[])
    .filter((group) => asksFor(group, f, tab === 'csf'))
    .flatMap(fieldsOf)
    .flatMap(([name, { needs }]) =>
      needs ? [{ name, text: needs[0], filled: needs[1](f[name] ?? '') }] : [],
    );
  const uploads = edit ? [] : UPLOADS.map(([name, text]) => ({ name, text, filled: files[name] !== '' }));
  const all = [...fields, ...uploads];
  const missing: Missing[] = all.filter(({ filled }) => !filled);
  return {
    missing,
    readiness: Math.round((100 * (all.length - missing.length)) / all.length),
    step: fields.some(({ filled }) => !filled) ? 1 : missing.length > 0 ? 2 : 3,
  };
}

export const firstOf = (missing: Missing[], count: number) =>
  missing
    .slice(0, count)
    .map(({ text }) => text)
    .join(', ') + (missing.length > count ? '…' : '');

export const placeOf = (name: string) => `paam-${name}`;

export function goToField(name: string) {
  const place = document.getElementById(placeOf(name));
  place?.querySelector<HTMLElement>('input, select')?.focus({ preventScroll: true });
  // At once: the keyboard that rises would cut a glide short.
  place?.scrollIntoView({ block: 'center' });
}
