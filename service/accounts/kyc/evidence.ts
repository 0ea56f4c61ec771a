// An account's one row in `kyc_users`, and the files in private/kyc/ that it names.

import { readFile, rm } from 'node:fs/promises';
import { KYC_PICTURES, type KycPictureKey } from '../../../contract/kyc.ts';
import { insertion } from '../../database/insertion.ts';
import { execute, fetch_all, fetch_one, type Row } from '../../database/sql.ts';
import { from_base64 } from '../../frame/base64.ts';
import { data_file } from '../../frame/config.ts';
import { log } from '../../frame/log.ts';
import { read_picture } from '../../frame/picture-bytes.ts';

type Evidence = { id: number } & Record<KycPictureKey | 'kyc_response', string | null>;

const EVIDENCE = `SELECT id, kyc_response, ${KYC_PICTURES.join(', ')} FROM kyc_users WHERE user_id = ?`;

export const evidence_of = (user_id: number) =>
  fetch_one<Evidence>(`${EVIDENCE} ORDER BY id DESC LIMIT 1`, [user_id]);

const names_file = (stored: string): boolean => /^kyc\/[\w-][\w.-]{0,200}$/.test(stored);

/**
 * Replaces the account's row, or only removes it, in a transaction that has locked the account.
 * Gives the files of what it removed, for `remove_papers` after the commit.
 */
export async function replace_evidence(user_id: number, row: Row | null): Promise<string[]> {
  const before = await fetch_all<Evidence>(EVIDENCE, [user_id]);
  await execute('DELETE FROM kyc_users WHERE user_id = ?', [user_id]);
  if (row) await execute(...insertion('kyc_users', { user_id, ...row }));
  return before.flatMap((old) => KYC_PICTURES.map((key) => old[key] ?? '')).filter(names_file);
}

export async function remove_papers(files: string[]): Promise<void> {
  for (const file of files)
    await rm(data_file(file), { force: true }).catch((error) =>
      log('kyc', error, 'a picture stays on disk:'),
    );
}

/** A file that cannot be read now is still there: whoever took it for none would have it deleted. */
const file_bytes = (name: string) =>
  readFile(data_file(name)).catch((error) => {
    if (error.code === 'ENOENT') return null;
    throw error;
  });

/** The picture that a column holds: as a data address, as bare Base64, or as the name of a file. */
export async function stored_picture(
  column?: string | null,
): Promise<{ type: string; bytes: Buffer } | null> {
  const stored = column?.trim() ?? '';
  if (names_file(stored)) {
    const file = await file_bytes(stored);
    return file && read_picture(file);
  }
  const [head = '', type = 'image/jpeg'] = /^data:(image\/(?:jpe?g|png|webp));base64,/i.exec(stored) ?? [];
  const bytes = head || stored.length > 300 ? from_base64(stored.slice(head.length)) : null;
  return bytes?.length ? { type: type.toLowerCase(), bytes } : null;
}
