import { MEMBER_TYPES } from '../../contract/account.ts';
import type { PapersElsewhere } from '../../contract/kyc.ts';
import { valid_aadhaar, valid_pan } from '../../contract/numbers.ts';
import { hold_contact } from '../accounts/contact.ts';
import { remove_papers, replace_evidence } from '../accounts/kyc/evidence.ts';
import { ask_about_owner } from '../accounts/leader-numbers.ts';
import { sign_in_anew } from '../accounts/left-behind.ts';
import { remove_photo } from '../accounts/photo-upload.ts';
import { typed_name } from '../accounts/registration/form.ts';
import { atomic, changes_row, fetch_one } from '../database/sql.ts';
import { MAY_ENTER } from '../frame/account.ts';
import { confirmed, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { ApiException, bad_input, saying } from '../frame/answer.ts';

export type Papers = { id: number; uid_no: string; pan_no: string; kyc_status: string };

/**
 * The first account with the same Aadhaar or PAN, if this one came later or waits with its papers. Often it is that of a
 * leader who has done the KYC of his shop with what he had in his pocket. One that is shut out goes first: its owner may try
 * again here, until he has shown his papers. Any other has shown its own, for a stranger can type hers. What can be nobody's
 * number says nothing.
 */
export const papers_elsewhere = async ({
  id,
  uid_no,
  pan_no,
  kyc_status,
}: Papers): Promise<PapersElsewhere> =>
  (await fetch_one<PapersElsewhere>(
    `SELECT username AS papers_also_at, IF(${MAY_ENTER}, '', status) AS shut_out_there,
       kyc_status = 'Completed' AS shown_there
     FROM loginusers WHERE id <> ? AND (uid_no = ? OR pan_no = ?)
       AND IF(? = 'Completed', id < ? AND kyc_status = 'Completed',
              kyc_status = 'Completed' OR (id < ? AND NOT ${MAY_ENTER}))
     ORDER BY shut_out_there = '', id LIMIT 1`,
    [id, valid_aadhaar(uid_no) ? uid_no : null, valid_pan(pan_no) ? pan_no : null, kyc_status, id, id],
  )) ?? { papers_also_at: '', shut_out_there: '', shown_there: 0 };

/**
 * Takes back a KYC that was done with somebody else's papers. Nothing that they said of the person stays to be compared
 * with the next ones, and nobody stays signed in: he would only show his again.
 */
export async function kyc_renew() {
  const [admin, account] = [await confirmed(), await named_account()];
  const { id, username, uid_no } = account;
  const owner_name = typed_name();
  if (!owner_name) throw bad_input('Write the name of the owner.');
  if (!MEMBER_TYPES.includes(account.usertype)) throw bad_input('Only members show their papers.');
  await ask_about_owner(account, 'This deletes the papers under “KYC”, which show who the owner is.');
  const old_papers = await atomic(async () => {
    await hold_contact(account);
    const renewed = await changes_row(
      `UPDATE loginusers SET kyc_status = 'Pending', owner_name = ?, uid_no = '', pan_no = '', dob = NULL, gender = NULL,
         kyc_data = NULL WHERE id = ? AND kyc_status = 'Completed'`,
      [owner_name, id],
    );
    if (!renewed) throw new ApiException('Nothing was changed. This KYC is not completed.', 'NOT_PENDING');
    await sign_in_anew([account], {
      step: 'given_back',
      news: 'please do your KYC again, with your own papers',
      advice:
        'You can sell again as soon as it is done. If somebody else may know your password and PIN, choose new ones.',
    });
    await admin_log(admin, 'kyc_renew', username, {
      from: `${account.owner_name}, Aadhaar ending ${String(uid_no).slice(-4)}`,
      to: owner_name,
    });
    return replace_evidence(id, null);
  });
  await remove_papers(old_papers);
  await remove_photo(account);
  return saying(`@${username} is asked for new papers.`);
}
