// An account's one row in `kyc_users`, and the files in private/kyc/ that it names.

import { readFile, rm } from 'node:fs/promises';
import { KYC_PICTURES, type KycPictureKey } from '../../../contract/kyc.ts';
import { among } from '../../database/conditions.ts';
import { insertion, update_of } from '../../database/insertion.ts';
import { atomic, execute, fetch_all, fetch_one, type Row } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { after_response } from '../../frame/answer.ts';
import { from_base64 } from '../../frame/base64.ts';
import { data_file } from '../../frame/config.ts';
import { read_record } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { read_picture } from '../../frame/picture-bytes.ts';
import { notify_user } from '../../messaging/inbox.ts';
import { can_submit } from './form.ts';

type Evidence = { id: number } & Record<KycPictureKey | 'kyc_response' | 'said_before', string | null>;

const EVIDENCE = `SELECT id, kyc_response, said_before, ${KYC_PICTURES.join(', ')} FROM kyc_users WHERE user_id = ?`;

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

/** What papers for the office replace in an account: a refusal brings back these columns and no others. */
const SAID = ['uid_no', 'pan_no', 'dob', 'gender'] as const;

export type Said = Record<(typeof SAID)[number], string>;

/** The account stays locked until the transaction ends. */
export const what_it_says = (user_id: number) =>
  fetch_one<Row>(`SELECT ${SAID.join(', ')} FROM loginusers WHERE id = ? FOR UPDATE`, [user_id]);

/**
 * Papers are refused: the account says again what it said before, or whoever sent his own would have made his numbers
 * those of its owner. Gives the files for `remove_papers`.
 */
export async function refuse_evidence(user_id: number): Promise<string[]> {
  const before = read_record((await evidence_of(user_id))?.said_before ?? '') as Row;
  if (Object.keys(before).length > 0) await execute(...update_of('loginusers', user_id, before));
  return replace_evidence(user_id, null);
}

const other_than = (now: unknown, before: unknown): string =>
  typeof before === 'string' && before !== now ? before : '';

/** The numbers of the registration where papers have brought others: somebody else may have sent them. */
export function replaced_numbers(
  { uid_no, pan_no }: { uid_no?: unknown; pan_no?: unknown },
  said_before?: string | null,
) {
  const before = read_record(said_before ?? '');
  return { pan_no: other_than(pan_no, before.pan_no), uid_no: other_than(uid_no, before.uid_no) };
}

/** Whoever has sent them is out of these accounts, and their owners could not send their own while they wait. */
export async function refuse_others_papers(ids: number[]): Promise<void> {
  const [is_one, ...values] = among('u.id', ids);
  const waiting = await fetch_all<{ id: number; uid_no: string; pan_no: string; said_before: string | null }>(
    `SELECT u.id, uid_no, pan_no, said_before FROM loginusers u JOIN kyc_users k ON k.user_id = u.id
     WHERE kyc_status = 'Submitted' AND ${is_one}`,
    values,
  );
  for (const member of waiting) {
    const { uid_no, pan_no } = replaced_numbers(member, member.said_before);
    if (!uid_no && !pan_no) continue;
    await execute("UPDATE loginusers SET kyc_status = 'Pending' WHERE id = ?", [member.id]);
    const refused = await refuse_evidence(member.id);
    after_response(() => remove_papers(refused));
    await notify_user(
      member.id,
      'alert',
      'Please send your KYC papers',
      'Others than those of your registration were waiting here. If you sent them yourself, please send them again.',
      '/user/kyc',
    );
  }
}

/**
 * An older portal refuses papers without a word to us, and the account would go on saying what they said. Gives it as it
 * is now.
 */
export async function settle_refusal(member: Account): Promise<Account> {
  const { id } = member;
  if (!can_submit(member) || !(await evidence_of(id))?.said_before) return member;
  const refused = await atomic(async () => {
    await what_it_says(id);
    // New papers may have come meanwhile.
    const now = await account_by_id(id);
    return now && can_submit(now) ? refuse_evidence(id) : [];
  });
  await remove_papers(refused);
  return (await account_by_id(id)) ?? member;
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

/** The JPEG or PNG that a picture column holds: as a data address, as bare Base64, or as the name of a file. */
export async function stored_picture(
  column?: string | null,
): Promise<{ type: string; bytes: Buffer } | null> {
  const stored = column?.trim() ?? '';
  if (names_file(stored)) {
    const file = await file_bytes(stored);
    return file && read_picture(file);
  }
  const [head = '', type = 'image/jpeg'] = /^data:(image\/(?:jpeg|png));base64,/.exec(stored) ?? [];
  const bytes = head || stored.length > 300 ? from_base64(stored.slice(head.length)) : null;
  return bytes?.length ? { type, bytes } : null;
}
