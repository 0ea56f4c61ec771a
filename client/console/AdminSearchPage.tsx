/*
 * Searches accounts, orders and wallet entries for one text and shows the finds by section. Typing
 * changes only the field; submitting puts the text into the address, and the address starts the
 * load. A row can be opened only if its section has a page and this user may open it.
 */
import type { FormEvent } from 'react';
import { useNavigate } from 'react-router';
import type { SearchedKey } from '../../contract/console.ts';
import { useAuth } from '../frame/session.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { SearchField } from '../kit/SearchField.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { useLoad } from '../kit/useLoad.ts';
import { useTyped } from '../kit/useTyped.ts';
import { OfficeList } from '../office/OfficeList.tsx';
import { mayOpen } from '../shell/adminNav.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { type Found, SECTIONS } from './search/sections.tsx';

const NO_FILTER = { q: '' } as const;
/**
 * The hint under the field spells this number out, so the two must change together.
 */
const LEAST = 3;
/**
 * A section with 20 rows reads "(20+)", one with 19 reads "(19)".
 */
const MOST = 20;

/** One text, looked for among accounts, orders and wallet entries at once. */
export default function AdminSearch() {
  const { user } = useAuth();
  const navigate = useNavigate();
  const [filter, change] = useAddress(NO_FILTER);
  const q = filter.q.trim();
  const [typed, type] = useTyped(q, () => change({ q: '' }));

  // A text that is too short gives null without a call. The answer carries the text it was asked
  // for, which the check below needs.
  const search = useLoad(async () => {
    if (q.length < LEAST) return null;
    return { q, found: await callAdmin<Record<SearchedKey, Found[]>>('global_search', { q, _quiet: true }) };
  }, [q]);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    const text = typed.trim();
    // The same text leaves the address as it is, and so would start no load. Asking again
    // therefore needs the explicit reload.
    if (text === q) search.reload();
    else change({ q: text });
  };

  // An answer counts only for the text now in the address. After "ram" and then "ravi", finds
  // still held for "ram" are not shown under the new text; the spinner stands there until the
  // right ones come.
  const current = search.data?.q === q ? search.data : null;
  // The sections come in the order of `SECTIONS`, whatever the order in the answer, and those
  // without finds are dropped.
  const sections = Object.entries(SECTIONS).flatMap(([key, section]) => {
    const rows = current?.found[key as SearchedKey] ?? [];
    return rows.length ? [{ key, rows, ...section }] : [];
  });
  return (
    <div className="grid grid-cols-1 gap-6">
      <search>
        <form onSubmit={submit}>
          <SearchField
            autoFocus
            placeholder="Search anything: username, name, mobile, order id, reference, PAN ack, number…"
            value={typed}
            onChange={type}
          />
        </form>
      </search>
      {q && q.length < LEAST && <p className="text-dense text-soft">Type at least 3 characters.</p>}
      <ErrorBox msg={search.error} />
      {search.loading && !current && q.length >= LEAST && <LoadingBlock />}
      {sections.map(({ key, title, rows, columns, page, addressOf }) => (
        <section key={key} aria-label={title} className="grid grid-cols-1 gap-2">
          <h2 className="font-semibold text-lg">
            {title}{' '}
            <span className="font-normal text-faint tabular-nums">
              ({rows.length}
              {rows.length >= MOST && '+'})
            </span>
          </h2>
          <OfficeList
            count={false}
            label={title}
            columns={columns}
            rows={rows}
            keyOf={(row) => rows.indexOf(row)}
            onOpen={
              page && addressOf && user && mayOpen(user, page)
                ? (row) => navigate(`${page}?${new URLSearchParams(addressOf(row))}`)
                : undefined
            }
          />
        </section>
      ))}
      {current && sections.length === 0 && !search.loading && (
        <EmptyState
          title={`Nothing found for “${q}”.`}
          text="Try the number, the order id or the name alone."
        />
      )}
    </div>
  );
}
