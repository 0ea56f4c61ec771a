/*
 * Takes the four pictures of a KYC from the request and hands them to the office. `asked_papers`
 * checks all of them before `submit_papers` writes the first, so a refused picture leaves nothing
 * on disk. The files are written before the transaction that names them in the database, and
 * whichever files no row names afterwards, the new ones or the replaced ones, are removed at the
 * end.
 */
import { randomBytes } from 'node:crypto';
import { mkdir } from 'node:fs/promises';
import { dirname } from 'node:path';
import { type KycPictureKey, LARGEST_KYC_PICTURE } from '../../../contract/kyc.ts';
import { update_of } from '../../database/insertion.ts';
import { atomic, changes_row, execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { data_file } from '../../frame/config.ts';
import { save_failed, write_whole } from '../../frame/data-files.ts';
import { ApiException } from '../../frame/errors.ts';
import { param_file } from '../../frame/input.ts';
import { MOST_MEGAPIXELS, read_picture, too_large_to_open } from '../../frame/picture-bytes.ts';
import { remove_papers, replace_evidence } from './evidence.ts';
import { already_submitted, type Birth, type Numbers } from './form.ts';

/**
 * The keys are both the fields of the request and the columns of `kyc_users`. Their order decides
 * which picture is complained about first.
 */
const KINDS: Record<KycPictureKey, [prefix: string, label: string]> = {
  aadhaar_image: ['af', 'Aadhaar Front'],
  aadhaar_back: ['ab', 'Aadhaar Back'],
  pan_image: ['pc', 'PAN Card'],
  selfie_image: ['sf', 'Selfie'],
};

type Paper = { column: string; label: string; file: string; bytes: Buffer };

/** The four pictures of the request, each with the private file that it will be. Nothing is written yet. */
export async function asked_papers({ id }: Account): Promise<Paper[]> {
  // New for each submission: the PAN card of account 42 becomes `kyc/pc42_`, 16 hex digits and the
  // extension. A second submission therefore does not overwrite files that the present row still
  // names.
  const submission = randomBytes(8).toString('hex');
  const papers: Paper[] = [];
  for (const [column, [prefix, label]] of Object.entries(KINDS)) {
    const sent = param_file(column);
    if (!sent) throw new ApiException('All required files were not uploaded.', 'MISSING_PARAM');
    const refusal = (words: string) => new ApiException(`${label}: ${words}`, 'BAD_FILE');
    // The bytes decide the type and the extension; the name that was sent is not looked at.
    const picture = await read_picture(sent.bytes);
    if (!picture) throw refusal('Invalid file type (PNG / JPG only).');
    if (sent.bytes.length > LARGEST_KYC_PICTURE) throw refusal('File size exceeds limit.');
    if (too_large_to_open(picture)) throw refusal(`Too large (max ${MOST_MEGAPIXELS} megapixels).`);
    const file = `kyc/${prefix}${id}_${submission}.${picture.extension}`;
    papers.push({ column, label, file, bytes: picture.bytes });
  }
  return papers;
}

async function save_upload({ label, file, bytes }: Paper): Promise<void> {
  const path = data_file(file);
  await mkdir(dirname(path), { recursive: true, mode: 0o755 }).catch(
    save_failed(`${label}: Upload folder is not writable.`),
  );
  await write_whole(path, bytes, 0o600).catch(save_failed(`${label}: Failed to save uploaded file.`));
}

/** Hands the pictures to the office. No file stays on disk unless the account's row names it. */
export async function submit_papers({ id }: Account, typed: Numbers & Birth, papers: Paper[]): Promise<void> {
  const files = Object.fromEntries(papers.map(({ column, file }) => [column, file]));
  const { aadhaar, pan, ...birth } = typed;
  // Until the transaction has committed, the new files are the ones to remove. Then it gives the
  // names of the replaced ones, and `finally` removes those instead. Files that were never written
  // do no harm there.
  let unwanted = Object.values(files);
  try {
    for (const paper of papers) await save_upload(paper);
    unwanted = await atomic(async () => {
      // Check and change in one statement, because the state may have changed since
      // `asked_numbers` looked at it. An account without a state counts as empty and may submit.
      const first = await changes_row(
        `UPDATE loginusers SET kyc_status = 'Submitted'
         WHERE id = ? AND COALESCE(kyc_status, '') IN ('', 'Pending', 'Rejected')`,
        [id],
      );
      // Thrown inside the transaction, before the numbers are written, so a check completed
      // meanwhile keeps its numbers and its evidence.
      if (!first) throw already_submitted();
      await execute(...update_of('loginusers', id, { uid_no: aadhaar, pan_no: pan, ...birth }));
      return replace_evidence(id, { kyc_response: 'Submitted', aadhaar_mobile: '', ...files });
    });
  } finally {
    await remove_papers(unwanted);
  }
}
