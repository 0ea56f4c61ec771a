import { useState } from 'react';
import { useLoad } from '../kit/useLoad.ts';

/** The row whose story is open. It may have left the list by what was done with it, or never have stood in it. */
export function useOpenedRow<Row>(
  key: string,
  rows: readonly Row[] | null,
  keyOf: (row: Row) => string | number,
  { find, fresh }: { find?: (key: string) => Promise<Row | undefined>; fresh?: boolean },
) {
  const is = (row: Row | null | undefined): row is Row => Boolean(row) && String(keyOf(row as Row)) === key;
  const listed = key ? rows?.find(is) : undefined;
  const asks = key !== '' && (fresh || (rows !== null && !listed));
  const alone = useLoad(async () => (asks ? await find?.(key) : undefined), [asks, key]);
  const found = asks && is(alone.data) && !(alone.error && listed) ? alone.data : listed;
  const [last, setLast] = useState(found);
  if (found && found !== last) setLast(found);
  return { row: found ?? (is(last) ? last : null), reload: () => asks && alone.reload() };
}
