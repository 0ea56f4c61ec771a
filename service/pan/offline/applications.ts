import { money } from '../../../contract/money.ts';
import type { MemberApplication } from '../../../contract/pan-offline.ts';
import { fetch_one, type Value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { read_record } from '../../frame/json.ts';
import type { OrderKind } from '../../money/order-kind.ts';

export const OFFLINE_APPLICATIONS: OrderKind = {
  table: 'paam_apps',
  owner: 'user_id',
  price: 'amount',
  mode: 'PANAPP',
  prefix: { debit: '', shares: 'TXN' },
  words: { pending: ['Pending'], success: ['Success'], failed: ['Failed'] },
};

/** The paper form, field by field; the guardian's are null for an adult. */
export type Form = Record<string, string | null>;

export type Application = MemberApplication & {
  user_id: number;
  request_log: string;
  prefill_url: string;
  prefill_gen: number;
};

/** Columns that read as the empty text where they hold nothing. */
export const texts = (...columns: string[]): string =>
  columns.map((column) => `COALESCE(${column}, '') AS ${column}`).join(', ');

/** What member and desk both see. Never the acknowledgement, which may weigh megabytes. */
export const PROGRESS_COLUMNS = `id, order_id, kind, date_time, name, amount, status, hold, proc,
  ${texts('ack_no', 'remark', 'hold_reason', 'issued_pan')}`;

export const MEMBER_COLUMNS = `${PROGRESS_COLUMNS}, mobile, docs_sent, old_balance, new_balance, ${texts('pan_number')}`;

export const APPLICATION_COLUMNS = `${MEMBER_COLUMNS}, user_id, prefill_gen, ${texts('request_log', 'prefill_url')}`;

const application_where = (condition: string, ...values: Value[]) =>
  fetch_one<Application>(`SELECT ${APPLICATION_COLUMNS} FROM paam_apps WHERE ${condition}`, values);

export function no_such_application(): never {
  throw new ApiException('Application not found.', 'NOT_FOUND');
}

export const application_by_id = async (id: number): Promise<Application> =>
  (await application_where('id = ?', id)) ?? no_such_application();

export const own_application = (member: Pick<Account, 'id'>, order_id: string) =>
  application_where('order_id = ? AND user_id = ?', order_id, member.id);

/** The heavy columns: what came back when the application was sent. */
export const first_answer_of = async ({ id }: Pick<Application, 'id'>) =>
  (await fetch_one<{ ack_pdf: string; response_log: string }>(
    `SELECT ${texts('ack_pdf', 'response_log')} FROM paam_apps WHERE id = ?`,
    [id],
  )) ?? no_such_application();

export function stored_form({ request_log }: Pick<Application, 'request_log'>): Form {
  const { order_id: _, ...form } = read_record(request_log);
  return form as Form;
}

/** An application as its member sees it. An acknowledgement that came after the refund is the office's alone. */
export function paam_row_out(row: MemberApplication & Partial<Application>): MemberApplication {
  const { user_id: _user, request_log: _form, prefill_url: _link, prefill_gen: _forms, ...shown } = row;
  return { ...shown, amount: money(row.amount), ack_no: row.status === 'Failed' ? '' : row.ack_no };
}
