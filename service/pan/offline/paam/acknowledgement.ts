import { http_call } from '../../../frame/http.ts';
import { is_record, read_record } from '../../../frame/json.ts';
import { public_address } from '../../../frame/public-address.ts';
import { data_of, paam_pick } from './call.ts';

const PDF = 'data:application/pdf;base64,';

/** PAAM names a prefilled form after its acknowledgement number. */
export const paam_ack_from_url = (link: string): string => /(?<!\d)(\d{8,})\.pdf/i.exec(link)?.[1] ?? '';

/** The acknowledgement as it is kept: the file itself or a safe link to it, else nothing. */
export function paam_ack_keep(value: string): string {
  const text = value.trim();
  if (text.startsWith('JVBER')) return PDF + text;
  return /^(data:|https:\/\/)/i.test(text) ? text : '';
}

export const ack_in = (data: unknown): string => paam_ack_keep(paam_pick(data, 'ack_pdf', 'ackPdf'));

/** The file as a `data:` address, or the reason why it is empty. */
type Acknowledgement = { file: string; reason?: string };

const none = (reason: string): Acknowledgement => ({ file: '', reason });

/** Names only: the values are the applicant's. */
const field_names = (data: Record<string, unknown>): string =>
  Object.entries(data)
    .map(([name, value]) => (is_record(value) ? `${name}{${Object.keys(value).join()}}` : name))
    .join(', ');

export async function paam_ack_data(
  kept: string,
  saved_answer = '',
  judge = public_address,
): Promise<Acknowledgement> {
  const data = data_of({ json: read_record(saved_answer) });
  const address = kept.trim() || ack_in(data);
  if (!address)
    return none(
      `no link saved; PAAM answer has: ${saved_answer ? field_names(data) || 'unreadable answer' : 'no saved answer'}`,
    );
  if (/^data:/i.test(address)) return address.length > 200 ? { file: address } : none('saved file is empty');

  // The link is PAAM's choice: neither it nor a redirect may lead into our own network.
  let host = '';
  const connect_to = (next: string) => {
    host = next;
    return judge(next);
  };
  const { code, bytes, error, barred } = await http_call('GET', address, null, [], 40, {
    connect_to,
    largest: 5_000_000,
  });
  if (barred) return none(`link host not reachable (${host})`);
  const is_pdf = bytes.subarray(0, 4).toString() === '%PDF';
  if (!error && code === 200 && is_pdf) return { file: PDF + bytes.toString('base64') };
  return none(`link on ${host} answered HTTP ${code}${error ? ` (${error})` : is_pdf ? '' : ', not a PDF'}`);
}
