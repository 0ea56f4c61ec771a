import { createHash } from 'node:crypto';
import type { BillerInput } from '../../../contract/biller-desk.ts';
import { is_record, is_yes, text_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';

export const cell = (row: unknown, name: string, most: number): string =>
  cut(text_in(row, name).trim(), most);

export const id_cell = (row: unknown, name: string): string => text_in(row, name).replace(/[^\w-]/g, '');

/** Stored rows are compared with this form byte for byte, also those that an older portal wrote. */
const stored_json = (value: unknown): string => write_json(value).replaceAll('/', '\\/');

function clean_input(input: unknown): BillerInput {
  const [fx, list] = [cell(input, 'fx', 80), cell(input, 'list', 100)];
  return {
    n: cell(input, 'n', 80),
    fk: cell(input, 'fk', 40),
    pk: cell(input, 'pk', 20),
    rx: cell(input, 'rx', 1500),
    opt: Number(is_record(input) && is_yes(input.opt)),
    ...(fx && { fx }),
    ...(list && { list }),
  };
}

/** A row of the operator sheet as `mkb_billers` keeps it; null when it names no biller. */
export function mkb_clean_row(row: unknown) {
  const op_id = id_cell(row, 'op_id');
  if (!is_record(row) || !op_id || op_id.length > 20) return null;
  const flag = (name: string) => Number(row[name] === true || /^(1|true|yes|y)$/i.test(cell(row, name, 10)));
  const inputs = Array.isArray(row.params) ? row.params.map(clean_input).filter(({ n }) => n) : [];
  const columns = {
    op_id,
    name: cell(row, 'name', 160),
    biller_id: cell(row, 'biller_id', 40),
    category: cell(row, 'category', 80),
    bbps: flag('bbps'),
    fetch_req: cell(row, 'fetch_req', 20),
    adhoc: flag('adhoc'),
    exactness: cell(row, 'exactness', 30),
    channel: cell(row, 'channel', 20),
    channel_limits: cell(row, 'channel_limits', 255),
    pay_modes: cell(row, 'pay_modes', 255),
    mode_limits: cell(row, 'mode_limits', 4000),
    params: stored_json(inputs.slice(0, 10)),
  };
  const sheet_hash = createHash('md5').update(stored_json(columns)).digest('hex');
  return { ...columns, sheet_hash, variant: id_cell(row, 'variant').slice(0, 40) };
}

export type SheetRow = NonNullable<ReturnType<typeof mkb_clean_row>>;

/** In lower case, since the table's own key does not tell cases apart. */
export const key_of = ({ op_id, variant }: Pick<SheetRow, 'op_id' | 'variant'>): string =>
  `${op_id}|${variant}`.toLowerCase();
