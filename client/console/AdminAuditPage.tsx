/*
 * Draws the console's log as a list that can be filtered by text, by days and to changes only. The
 * list hook holds the filter and calls `load` with it; each stored row then goes through
 * `entryOf`, and the columns and the opened story both read that reshaped entry.
 */
import { Link } from 'react-router';
import { Facts } from '../kit/Facts.tsx';
import { dateText } from '../kit/format.ts';
import { daysOf } from '../office/controls.ts';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { actionsCalled, actionWords } from './audit/actionWords.ts';
import { ENTRY_COLUMNS, type Entry, entryOf, type StoredEntry } from './audit/entryColumns.tsx';

/** What was done in the console, by whom and from where, newest first. */
export default function AdminAudit() {
  const log = useList({
    filters: { q: '', from: '', to: '', changes: '' },
    async load({ q, changes, ...days }, { limit }) {
      // An empty `from` spreads an empty string, which adds no keys, so no days are sent then. The
      // typed text goes along twice: as it stands in `q`, and as the actions that `actionsCalled`
      // finds for it.
      const asked = {
        ...(days.from && daysOf(days)),
        changes,
        q,
        actions: actionsCalled(q),
        limit,
        _quiet: true,
      };
      return (await callAdmin<StoredEntry[]>('audit_log', asked)).map(entryOf);
    },
    limit: 1000,
  });
  return (
    <OfficeList
      label="Log"
      of={log}
      search={{ key: 'q', placeholder: 'Filter by person, action or target', live: true }}
      filters={[
        { kind: 'days', label: 'What was done on these days', any: 'All days' },
        { kind: 'toggle', key: 'changes', label: 'Changes only' },
      ]}
      columns={ENTRY_COLUMNS}
      empty={log.filter.q ? 'No entry matches this filter.' : 'Nothing was done on these days.'}
      story={(entry) => ({ title: actionWords(entry.action), note: entry.detail, body: <Told {...entry} /> })}
    />
  );
}

/**
 * The entry's own `changes` follow the three fixed rows as further label and value pairs.
 */
const Told = ({ date_time, username, ip, changes, operators }: Entry) => (
  <div className="grid gap-3 text-dense">
    <Facts rows={[['Time', dateText(date_time)], ['User', username], ['Address', ip], ...changes]} />
    {operators.length > 0 && (
      <Link to={`/admin/operators?ids=${operators}`} className="reach text-brand hover:underline">
        Show these operators
      </Link>
    )}
  </div>
);
