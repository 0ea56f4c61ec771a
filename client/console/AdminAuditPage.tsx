import { parsed } from '../frame/storage.ts';
import { DataTable } from '../kit/DataTable.tsx';
import { Facts } from '../kit/Facts.tsx';
import { flattenJson } from '../kit/json.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { SearchField } from '../kit/SearchField.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { useLoad } from '../kit/useLoad.ts';
import { useRowKeys } from '../kit/useRowKeys.ts';
import { WithStory } from '../kit/WithStory.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { type Entry, entryColumns } from './audit/entryColumns.tsx';

const NO_FILTER = { q: '', open: '' } as const;

type Stored = Omit<Entry, 'changes'> & { data: string | null };

/** What was changed stands in the log as JSON. The values of a list come under one label. */
function changesOf(data: string | null): Entry['changes'] {
  const changes = new Map<string, string>();
  for (const [label, value] of flattenJson(parsed(data)))
    changes.set(label, changes.has(label) ? `${changes.get(label)}, ${value}` : value);
  return [...changes];
}

const load = async (): Promise<Entry[]> =>
  (await callAdmin<Stored[]>('audit_log', { _quiet: true })).map(({ data, ...entry }) => ({
    ...entry,
    changes: changesOf(data),
  }));

/** What was done in the console, by whom and from where, newest first. */
export default function AdminAudit() {
  const log = useLoad(load);
  const [{ q, open }, change] = useAddress(NO_FILTER);
  const wanted = q.trim().toLowerCase();
  const entries = (log.data ?? []).filter((entry) =>
    Object.values(entry).join(' ').toLowerCase().includes(wanted),
  );
  const opened = log.data?.find(({ id }) => String(id) === open);
  const show = (id: string) => change({ open: id }, { aside: true });
  useRowKeys(
    entries.map(({ id }) => String(id)),
    open,
    show,
  );

  return (
    <div className="grid grid-cols-1 gap-3">
      <SearchField
        placeholder="Filter by person, action or target"
        value={q}
        onChange={(text) => change({ q: text }, { aside: true })}
      />
      <WithStory
        onClose={() => show('')}
        story={
          opened
            ? {
                title: opened.action,
                note: opened.detail,
                body: (
                  <div className="text-dense">
                    <Facts
                      rows={[
                        ['Time', opened.date_time],
                        ['User', opened.username],
                        ['Address', opened.ip],
                        ...opened.changes,
                      ]}
                    />
                  </div>
                ),
              }
            : null
        }
      >
        <Loaded
          of={log}
          waiting={<DataTable label="Log" columns={entryColumns} rows={null} keyOf={String} />}
        >
          {() => (
            <DataTable
              label="Log"
              columns={opened ? entryColumns.slice(0, -1) : entryColumns}
              rows={entries}
              keyOf={({ id }) => String(id)}
              onOpen={({ id }) => show(String(id) === open ? '' : String(id))}
              opened={open}
              empty={wanted ? 'No entry matches this filter.' : 'Nothing was done yet.'}
            />
          )}
        </Loaded>
      </WithStory>
    </div>
  );
}
