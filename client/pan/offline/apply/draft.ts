// An application under way outlives a reload of the tab, for the member who began it.

import type { HeldApplication, PaamKind } from '../../../../contract/pan-offline.ts';
import { parsed, tabStorage } from '../../../frame/storage.ts';
import { PAN_DRAFT } from '../../../frame/unfinished.ts';
import { capacityOf, EMPTY_FORM, type Form } from './fields.ts';

type Uploads = Record<'photo' | 'signature' | 'documents_pdf', string>;

/** The held application that is being corrected. */
export type Correcting = Pick<HeldApplication, 'kind' | 'has'> & { order_id: string; reason: string };

export interface Draft {
  f: Form;
  files: Uploads;
  tab: PaamKind;
  edit: Correcting | null;
}

export const EMPTY_DRAFT: Draft = {
  f: EMPTY_FORM,
  files: { photo: '', signature: '', documents_pdf: '' },
  tab: 'new',
  edit: null,
};

/** Something was typed, chosen or uploaded. */
export const isBegun = ({ f, files }: Draft): boolean =>
  JSON.stringify([f, files]) !== JSON.stringify([EMPTY_FORM, EMPTY_DRAFT.files]);

/** The given texts over the ones to start with. */
const overlaid = <Texts extends Form>(start: Texts, given: Record<string, unknown> | undefined) =>
  Object.fromEntries(
    Object.entries(start).map(([name, usual]) => [
      name,
      (typeof given?.[name] === 'string' && given[name]) || usual,
    ]),
  ) as Texts;

export const withCapacity = (form: Form): Form => ({ ...form, capacity: capacityOf(form) });

export function readDraft(username: string): Draft {
  const kept = parsed(tabStorage.get(PAN_DRAFT)) as (Partial<Draft> & { user?: string }) | null;
  if (kept?.user !== username) return EMPTY_DRAFT;
  return {
    f: overlaid(EMPTY_FORM, kept.f),
    files: overlaid(EMPTY_DRAFT.files, kept.files),
    tab: kept.tab === 'csf' ? 'csf' : 'new',
    edit: kept.edit ?? null,
  };
}

/** Where the files do not fit, at least what was typed is kept. */
export function keepDraft(user: string, { files, ...typed }: Draft) {
  if (typed.f === EMPTY_FORM && files === EMPTY_DRAFT.files && typed.tab === 'new')
    tabStorage.remove(PAN_DRAFT);
  else if (!tabStorage.set(PAN_DRAFT, JSON.stringify({ user, ...typed, files })))
    tabStorage.set(PAN_DRAFT, JSON.stringify({ user, ...typed }));
}

export function draftOfHeld(order_id: string, { kind, form, hold_reason, has }: HeldApplication): Draft {
  const dob = (form.dob ?? '').split('/').reverse().join('-');
  return {
    ...EMPTY_DRAFT,
    f: withCapacity(overlaid(EMPTY_FORM, { ...form, dob })),
    tab: kind,
    edit: { order_id, kind, reason: hold_reason, has },
  };
}
