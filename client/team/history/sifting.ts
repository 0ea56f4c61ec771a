import { search_text } from '../../../contract/text.ts';
import type { Row } from '../../kit/records.ts';

export const STATUS_CLASSES = { success: 'Success', pending: 'Pending', failed: 'Failed' };

/** A word that belongs to no class, such as "refunded", stays itself. */
function normalizeHistoryStatus(status: unknown): string {
  const word = String(status ?? '').toLowerCase();
  if (['process', 'pending', 'submitted'].includes(word)) return 'pending';
  if (/fail|reject/.test(word)) return 'failed';
  return ['completed', 'approved'].includes(word) ? 'success' : word;
}

const holds = (value: unknown, text: string): boolean =>
  typeof value === 'object'
    ? Object.values(value ?? {}).some((inner) => holds(inner, text))
    : String(value ?? '')
        .toLowerCase()
        .includes(text);

/** As rows hold what is shown as "₹2,500.00". */
const plainAmount = (text: string) => text.replace('₹', '').replace(/(\d),(?=\d)/g, '$1');

/** The rows of a status class that hold the text somewhere. An empty one of the two leaves all. */
export function sift(rows: Row[], status: string, search = ''): Row[] {
  const text = search_text(search).toLowerCase();
  return rows.filter(
    (row) =>
      (!status || normalizeHistoryStatus(row.status) === status) &&
      (!text || holds(row, text) || holds(row, plainAmount(text))),
  );
}
