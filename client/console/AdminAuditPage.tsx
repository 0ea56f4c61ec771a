import { Link } from 'react-router';
import { parsed } from '../frame/storage.ts';
import { Chip, Chips } from '../kit/Chips.tsx';
import { DataTable } from '../kit/DataTable.tsx';
import { DayChips } from '../kit/DayChips.tsx';
import { todayIso } from '../kit/dates.ts';
import { Facts } from '../kit/Facts.tsx';
import { flattenJson } from '../kit/json.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { SearchField } from '../kit/SearchField.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { useLoad } from '../kit/useLoad.ts';
import { useRowKeys } from '../kit/useRowKeys.ts';
import { useStoryBeside, WithStory } from '../kit/WithStory.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { actionWords } from './audit/actionWords.ts';
import { type Entry, entryColumns } from './audit/entryColumns.tsx';

const NO_FILTER = { q: '', from: '', to: '', changes: '', open: '' } as const;

const MOST = 1000;

type Stored = Omit<Entry, 'changes' | 'operators'> & { data: string | null };

/** What was changed stands in the log as JSON. The values of a list come under one label. */
function changesOf(data: unknown): Entry['changes'] {
  const changes = new Map<string, string>();
  for (const [label, value] of flattenJson(data))
    changes.set(label, changes.has(label) ? `${changes.get(label)}, ${value}` : value);
  return [...changes];
}

const entryOf = ({ data, ...entry }: Stored): Entry => {
  const { operators = [], ...changed } = (parsed(data) ?? {}) as { operators?: number[] };
  return { ...entry, changes: changesOf(changed), operators };
};

/** What was done in the console, by whom and from where, newest first. */
export default function AdminAudit() {
  const [{ q, from, to, changes, open }, change] = useAddress(NO_FILTER);
  const beside = useStoryBeside();
  const days = { from_date: from || todayIso(), to_date: to || todayIso() };
  const log = useLoad(async () => {
    const asked = { ...days, changes, limit: MOST, _quiet: true };
    return (await callAdmin<Stored[]>('audit_log', asked)).map(entryOf);
  }, [days.from_date, days.to_date, changes]);
  const wanted = q.trim().toLowerCase();
  const entries = (log.data ?? []).filter((entry) =>
    `${Object.values(entry).join(' ')} ${actionWords(entry.action)}`.toLowerCase().includes(wanted),
  );
  const opened = log.data?.find(({ id }) => String(id) === open);
  const show = (id: string) => change({ open: id }, { aside: true });
  useRowKeys(
    entries.map(({ id }) => String(id)),
    open,
    show,
  );

  return (
    <WithStory
      onClose={() => show('')}
      story={
        opened ? { title: actionWords(opened.action), note: opened.detail, body: <Told {...opened} /> } : null
      }
    >
      <div className="grid grid-cols-1 gap-3">
        <SearchField
          placeholder="Filter by person, action or target"
          value={q}
          onChange={(text) => change({ q: text }, { aside: true })}
        />
        <Chips label="Filters">
          <DayChips
            title="What was done on these days"
            from={from}
            to={to}
            onPick={(first, last) => change({ from: first, to: last, open: '' })}
          />
          <Chip selected={changes === '1'} onClick={() => change({ changes: changes ? '' : '1', open: '' })}>
            Changes only
          </Chip>
        </Chips>
        <Loaded
          of={log}
          waiting={<DataTable label="Log" columns={entryColumns(false)} rows={null} keyOf={String} />}
        >
          {() => (
            <DataTable
              label="Log"
              columns={entryColumns(beside && opened !== undefined)}
              rows={entries}
              keyOf={({ id }) => String(id)}
              onOpen={({ id }) => show(String(id) === open ? '' : String(id))}
              opened={open}
              empty={wanted ? 'No entry matches this filter.' : 'Nothing was done on these days.'}
            />
          )}
        </Loaded>
        {log.data?.length === MOST && (
          <p className="text-center text-dense text-soft">
            The newest {MOST.toLocaleString('en-IN')} are shown. Choose fewer days to see the others.
          </p>
        )}
      </div>
    </WithStory>
  );
}

const Told = ({ date_time, username, ip, changes, operators }: Entry) => (
  <div className="grid gap-3 text-dense">
    <Facts rows={[['Time', date_time], ['User', username], ['Address', ip], ...changes]} />
    {operators.length > 0 && (
      <Link to={`/admin/operators?ids=${operators}`} className="reach text-brand hover:underline">
        Show these operators
      </Link>
    )}
  </div>
);
