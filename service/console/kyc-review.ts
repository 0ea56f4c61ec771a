/*
 * Lists members by KYC status, shows one member's details and pictures, and settles a waiting KYC
 * as approved or rejected. The profile comes from `loginusers`, the pictures and the eKYC record
 * from the evidence, and both are found by the `id` parameter. The detail answer carries the
 * evidence's id as `submission`; a decision that sends it back is refused once other evidence has
 * taken its place. The decision and its log entry are made in one atomic step, and only then are
 * refused papers removed and the member told.
 */
import { KYC_PICTURES, type KycDetail, type KycProfile, type KycRow } from '../../contract/kyc.ts';
import { evidence_of, remove_papers, replace_evidence, stored_picture } from '../accounts/kyc/evidence.ts';
import { any_of, type Condition } from '../database/conditions.ts';
import { atomic, changes_row, fetch_all, fetch_one } from '../database/sql.ts';
import { acting, user_not_found } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { ApiException, bad_input, found, out, Page } from '../frame/answer.ts';
import { contains, found_in, param, param_int, report_page, search_param } from '../frame/input.ts';
import { is_record, own, read_json } from '../frame/json.ts';
import { may } from '../frame/staff.ts';
import { notify_user } from '../messaging/inbox.ts';

const PROFILE = `owner_name, username, usertype, kyc_status, mobile_no, email_id, shop_name, dob, gender, pan_no, uid_no,
  address, state, pin_code, date_time`;

const SEARCHED = ['owner_name', 'username', 'id', 'mobile_no'];

/** Whoever sees only the end of a PAN must not find the rest letter by letter. */
const with_pan = async (text: string): Promise<Condition> =>
  (await may(await acting(), 'kyc_full')) ? contains('pan_no', text) : ['pan_no = ?', text];

/** Who has waited longest comes first; in the other lists the newest account does. */
export async function kyc_list() {
  const [status, q] = [param('status') || 'Submitted', search_param('q')];
  const { limit, offset } = report_page(20, 100);
  const [matches, ...texts] = any_of([found_in(SEARCHED, q), await with_pan(q)]);
  // Two keys a and b would give "a <> '' OR b <> ''". The query puts it in parentheses, because
  // AND binds more tightly than OR.
  const pictured = KYC_PICTURES.map((key) => `${key} <> ''`).join(' OR ');
  // The newest evidence row sets the place in the queue, so a member who sends papers again moves
  // to the back. A submitted account without evidence gives NULL, which sorts first.
  const order =
    status === 'Submitted' ? '(SELECT MAX(k.id) FROM kyc_users k WHERE user_id = u.id), u.id' : 'u.id DESC';
  const rows = await fetch_all<KycRow>(
    `SELECT id, ${PROFILE}, EXISTS(SELECT 1 FROM kyc_users WHERE user_id = u.id AND (${pictured})) AS has_docs
     FROM loginusers u WHERE kyc_status = ? AND (${matches}) ORDER BY ${order} LIMIT ? OFFSET ?`,
    [status, ...texts, limit, offset],
  );
  return found(rows.map((row) => ({ ...row, has_docs: Boolean(row.has_docs) })));
}

async function asked_profile(): Promise<KycProfile> {
  const profile = await fetch_one<KycProfile>(`SELECT ${PROFILE} FROM loginusers WHERE id = ?`, [
    param_int('id'),
  ]);
  if (!profile) throw user_not_found();
  return profile;
}

/**
 * Flattens nested records into dotted names: { address: { state: 'Goa' }, image: '...' } gives
 * only ['address.state', 'Goa'].
 */
const fields_of = (record: Record<string, unknown>, prefix = ''): Array<[string, string]> =>
  Object.entries(record).flatMap(([key, value]): Array<[string, string]> => {
    if (is_record(value)) return fields_of(value, `${prefix}${key}.`);
    // Null has the type 'object' too, so empty values are left out and not shown as the word
    // "null".
    return key === 'image' || typeof value === 'object' ? [] : [[prefix + key, String(value)]];
  });

export async function kyc_detail() {
  const profile = await asked_profile();
  const evidence = await evidence_of(param_int('id'));
  const record = read_json(evidence?.kyc_response ?? '');
  const sent = KYC_PICTURES.filter((key) => evidence?.[key]?.trim());
  // The results keep the order of `sent`, and the two filters below rely on it: the same index
  // tells whether a picture that was sent can still be loaded or is lost.
  const pictures = await Promise.all(sent.map((key) => stored_picture(evidence?.[key])));
  const without_code = evidence ? 'By pictures' : 'Nothing on file';
  return found({
    profile,
    method: is_record(record) ? 'By Aadhaar OTP' : without_code,
    submission: evidence?.id ?? 0,
    ekyc: is_record(record) ? Object.fromEntries(fields_of(record)) : {},
    images: sent.filter((_, at) => pictures[at]),
    lost: sent.filter((_, at) => !pictures[at]),
  } satisfies KycDetail);
}

async function asked_picture() {
  // Only a name from the fixed list goes on from here, for it becomes a property key and later
  // part of a file name.
  const kind = KYC_PICTURES.find((key) => key === param('kind'));
  if (!kind) throw bad_input('Unknown picture.');
  const picture = await stored_picture((await evidence_of(param_int('id')))?.[kind]);
  if (!picture) throw new ApiException('Picture not found.', 'NOT_FOUND');
  return { ...picture, kind };
}

export async function kyc_image() {
  const { bytes, type } = await asked_picture();
  return new Page(bytes, type);
}

export async function kyc_file() {
  const { bytes, type, kind } = await asked_picture();
  const name = `kyc-${param_int('id')}-${kind}.${type === 'image/png' ? 'png' : 'jpg'}`;
  return new Page(bytes, type, 200, { 'Content-Disposition': `attachment; filename="${name}"` });
}

const DECISIONS = {
  approve: { state: 'Completed', told: 'KYC approved.' },
  reject: { state: 'Rejected', told: 'KYC rejected.' },
};

/** While a dialog stood open, a colleague may have rejected its papers and the member sent others. */
async function require_seen(id: number): Promise<void> {
  // Without `submission` nothing is compared. Zero means that there was no evidence, as in
  // `kyc_detail`. A dialog opened on submission 41 is refused when the evidence is now 42.
  if (param('submission') && param_int('submission') !== ((await evidence_of(id))?.id ?? 0))
    throw new ApiException('New documents were sent meanwhile. Please look at them first.', 'NOT_PENDING');
}

async function decided_otherwise(): Promise<ApiException> {
  // Read after the update has missed, so that the message names the status that stands now.
  const { kyc_status } = await asked_profile();
  const now = { Completed: 'It was approved already', Rejected: 'It was rejected already' };
  return new ApiException(
    `Nothing was changed. ${own(now, kyc_status) ?? 'This KYC is not waiting for a decision'}.`,
    'NOT_PENDING',
  );
}

/** Who waits for his services should not have to look each hour. */
async function tell_decision(id: number, state: string): Promise<void> {
  if (state === 'Completed')
    await notify_user(
      id,
      'success',
      'Your KYC is approved',
      'All services are open to you now.',
      '/user/kyc',
    );
  if (state === 'Rejected')
    await notify_user(
      id,
      'alert',
      'Your KYC was not approved',
      'Please send your documents again, with clear pictures.',
      '/user/kyc',
    );
}

export async function kyc_decide() {
  const [by, id, decision] = [await acting(), param_int('id'), param('decision')];
  // An unknown decision leaves both undefined and ends in the error below.
  const { state, told } = own(DECISIONS, decision) ?? {};
  if (!state || !told) throw bad_input('Choose approve or reject.');
  const { username } = await asked_profile();
  // The member may send again at once, so only what this decision's row named is removed.
  const refused_papers = await atomic(async () => {
    // The old status is part of the condition, so when two colleagues decide at once, one changes
    // the row and the other gets `decided_otherwise`.
    const waiting = "UPDATE loginusers SET kyc_status = ? WHERE id = ? AND kyc_status = 'Submitted'";
    if (!(await changes_row(waiting, [state, id]))) throw await decided_otherwise();
    // Throws inside the atomic step, before the log entry and before any evidence is replaced, and
    // relies on `atomic` to undo the update above.
    await require_seen(id);
    await admin_log(by, 'kyc_decide', username, { decision });
    return decision === 'reject' ? replace_evidence(id, null) : [];
  });
  // Comes after the atomic step, since a removed file could not be brought back if the step
  // failed. An approval hands over an empty list and keeps its papers.
  await remove_papers(refused_papers);
  await tell_decision(id, state);
  return out(true, told);
}
