import { useEffect, useMemo, useRef, useState } from 'react';
import { useAddress } from '../kit/useAddress.ts';
import { useLoad } from '../kit/useLoad.ts';
import { useDeeds } from './useDeeds.tsx';
import { useOpenedRow } from './useOpenedRow.ts';

export type Filter<Key extends string> = Readonly<Record<Key, string>>;
export type Changes<Key extends string> = Partial<Record<Key, string>>;

/** The rows, alone or with whatever else came with them. */
type Answer = readonly unknown[] | { rows: readonly unknown[] };
type RowOf<Data> = Data extends readonly (infer Row)[]
  ? Row
  : Data extends { rows: readonly (infer Row)[] }
    ? Row
    : never;

interface Source<Key extends string, Data, Row> {
  /** The filters that stand in the address, each with the value that it has when the address is silent. */
  filters?: Filter<Key>;
  /** Gets the filters trimmed. `page` counts from 1. */
  load: (filter: Filter<Key>, part: { limit: number; offset: number; page: number }) => Promise<Data>;
  /** How many rows are asked for. */
  limit?: number;
  /** "Show more" asks for another `limit` of rows, up to so many. */
  most?: number;
  /** The service gives one page of `limit` rows at a time. An answer with a `total` tells which is the last. */
  paged?: boolean;
  /** Filters that load nothing anew: `sift` applies them to the rows that are there. */
  local?: readonly NoInfer<Key>[];
  sift?: (rows: readonly Row[], filter: Filter<Key>) => readonly Row[];
  /** What a row is called in the address; its `id` unless told. */
  keyOf?: (row: Row) => string | number;
  /** Loads the opened row where the list does not hold it; with `fresh` also where it does. */
  find?: (key: string) => Promise<Row | undefined>;
  fresh?: boolean;
  /** Loads again after so many milliseconds, and when the page comes back to sight; 0 pauses. */
  every?: number;
}

export const idOf = (row: unknown) => (row as { id: string | number }).id;

const rowsOf = (data: Answer) => ('rows' in data ? data.rows : data);

/** The state of an office list: its filters in the address, its rows, the opened one, and what is done with them. */
export function useList<Data extends Answer, Key extends string = never>(
  source: Source<Key, Data, RowOf<Data>>,
) {
  type Row = RowOf<Data>;
  const { limit: step = 0, most = step, paged = false, local = [], sift, keyOf = idOf, every = 0 } = source;
  const [usual] = useState(
    () => ({ ...source.filters, open: '', page: '1' }) as Filter<Key | 'open' | 'page'>,
  );
  const [address, changeAddress] = useAddress(usual);
  const keys = Object.keys(source.filters ?? {}) as Key[];
  const page = paged ? Math.max(1, Number.parseInt(address.page, 10) || 1) : 1;
  const trimmed = Object.fromEntries(keys.map((key) => [key, address[key].trim()])) as Filter<Key>;
  const view = JSON.stringify([trimmed, page]);
  const asked = JSON.stringify([keys.filter((key) => !local.includes(key)).map((key) => trimmed[key]), page]);

  // More of the same rows are no other filter: when they fail to come, those that are there stay.
  const wanted = useRef({ asked, limit: step });
  if (wanted.current.asked !== asked) wanted.current = { asked, limit: step };
  const loaded = useLoad(async () => {
    const { limit } = wanted.current;
    return { limit, data: await source.load(trimmed, { limit, offset: before, page }) };
  }, [asked]);
  const { data = null, limit = step } = loaded.data ?? {};
  const all = data && (rowsOf(data) as readonly Row[]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the view stands for the filters
  const rows = useMemo(() => (all && sift ? sift(all, trimmed) : all), [all, view]);

  const opened = useOpenedRow(address.open, all, keyOf, source);
  const reload = async () => void (await Promise.all([loaded.reload(), opened.reload()]));
  const deeds = useDeeds(reload);

  const refresh = useRef(reload);
  refresh.current = async () => void (loaded.loading || document.hidden || reload());
  useEffect(() => {
    if (!every) return;
    const look = () => refresh.current();
    const timer = setInterval(look, every);
    // Whoever comes back from another tab must not decide by what stood here before.
    document.addEventListener('visibilitychange', look);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', look);
    };
  }, [every]);

  const full = step > 0 && all !== null && all.length >= limit;
  const before = (page - 1) * step;
  const counted = all && !full ? before + all.length : undefined;
  const total = data && 'total' in data ? Number(data.total) : counted;
  const set = (changes: Changes<string>, aside = false) =>
    changeAddress(changes as Changes<Key | 'open' | 'page'>, { aside });
  // Those of this page have been decided, by him or a colleague. There are others before them.
  const emptied = page > 1 && all?.length === 0 && !loaded.stale;
  // biome-ignore lint/correctness/useExhaustiveDependencies: it only leaves the page
  useEffect(() => {
    if (emptied) set({ page: '1' }, true);
  }, [emptied]);
  return {
    ...deeds,
    filter: address as Filter<Key>,
    usual: usual as Filter<Key>,
    local: local as readonly Key[],
    /** `aside` leaves no step on the way back: for what changes with every letter. */
    change: (changes: Changes<Key>, { aside = false } = {}) =>
      set({ ...changes, open: '', page: '1' }, aside),
    /** Differs when other rows are meant. */
    view,
    /** The whole answer; null until it is there, and after that of other filters failed. */
    data,
    rows,
    error: loaded.error,
    loading: loaded.loading,
    /** What stands there belongs to the filters before. */
    stale: loaded.stale,
    reload,
    keyOf,
    opened: opened.row,
    open: (key: string) => set({ open: key }, true),
    /** The service may have more rows than the list can ask for. */
    cut: full && !paged && limit >= most ? limit : 0,
    more:
      full && !paged && limit < most
        ? () => {
            wanted.current.limit = Math.min(limit + step, most);
            loaded.reload();
          }
        : undefined,
    pages: paged
      ? {
          page,
          size: step,
          total,
          last: total === undefined ? !full : page * step >= total,
          turn: (to: number) => set({ page: String(to), open: '' }),
        }
      : undefined,
  };
}

export type List<Row, Key extends string = never> = Omit<
  ReturnType<typeof useList<readonly Row[], Key>>,
  'data' | 'rows' | 'opened' | 'keyOf'
> & { rows: readonly Row[] | null; opened: Row | null; keyOf: (row: Row) => string | number };
