/*
 * Shows the newest log entries of one employee in a sheet. They are loaded with staff_log, turned
 * into table rows by entryOf, and listed with the columns of the audit log, slightly changed.
 */
import type { Employee } from '../../../contract/staff.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import type { Column } from '../../office/columns.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { ENTRY_COLUMNS, type Entry, entryOf, type StoredEntry } from '../audit/entryColumns.tsx';

/**
 * The username would be the same in each row, so its column gives way to the IP address.
 */
const COLUMNS: Column<Entry>[] = [
  ...ENTRY_COLUMNS.filter(({ key }) => key !== 'username'),
  { head: 'Address', key: 'ip', phone: 'under' },
];

/**
 * Both the limit sent and the mark of a cut list: 999 entries show no note, 1000 do, since a full
 * answer may have left some out. The note spells the number out, so change both together.
 */
const MOST = 1000;

export function EmployeeLog({ employee, onClose }: { employee: Employee; onClose: () => void }) {
  const log = useLoad(async () =>
    (await callAdmin<StoredEntry[]>('staff_log', { id: employee.id, limit: MOST, _quiet: true })).map(
      entryOf,
    ),
  );
  return (
    <Sheet broad title={`${employee.owner_name}: what he did`} onClose={onClose}>
      <Loaded of={log}>
        {(entries) => (
          <OfficeList
            label="Log"
            rows={entries}
            count={entries.length < MOST ? undefined : 'The newest 1,000. The audit log finds the others.'}
            columns={COLUMNS}
            empty="Nothing yet"
          />
        )}
      </Loaded>
    </Sheet>
  );
}
