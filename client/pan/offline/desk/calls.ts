/*
 * Holds the calls and the caption that the desk uses for one application. callAbout adds the row's
 * id to the fields of a call, and fetchFile builds on it to get a document.
 */
import type { DeskApplication, StoredFile } from '../../../../contract/pan-offline.ts';
import { dateText } from '../../../kit/format.ts';
import { callAdmin } from '../../../shell/callAdmin.ts';
import { contentOf } from '../data-address.ts';
import { kindWords } from '../words.ts';

/** A call about one application. The desk shows by itself that it waits. */
export const callAbout = <Results = string>(
  action: string,
  { id }: Pick<DeskApplication, 'id'>,
  fields: Record<string, unknown> = {},
) => callAdmin<Results>(action, { id, ...fields, _quiet: true });

export type DeskFile = StoredFile | 'ack';

/**
 * An answer without content is turned into an error here, so callers get either a file with
 * something in it or a failure.
 */
export async function fetchFile(row: Pick<DeskApplication, 'id'>, which: DeskFile) {
  const found = await callAbout<{ file: string; name: string }>('paam_doc', row, { which });
  if (!contentOf(found.file)) throw new Error('The file is empty on the server.');
  return found;
}

export const byWhom = ({ kind, username, date_time }: DeskApplication) =>
  `${kindWords(kind)} · agent ${username} · ${dateText(date_time)}`;
