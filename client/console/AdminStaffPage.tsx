/*
 * Lists the operator's employees and shows at most one dialog over them. One load supplies both
 * the rows and the catalog of rights, and a single state value says which dialog is open: the key
 * it holds, `manage`, `log` or `details`, picks the component. The log and the sign-in details
 * carry their own data and are drawn outside the loaded part, while `manage` keeps only an id that
 * is looked up in the current rows. For that reason the list is reloaded before an employee is
 * opened for changes, and once more after a sheet has finished.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import type { Employee, SignInDetails, StaffList } from '../../contract/staff.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { dateText } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { toast } from '../kit/toast.ts';
import { useAction } from '../kit/useAction.ts';
import { useLoad } from '../kit/useLoad.ts';
import type { Column } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { ShownOnce } from './ShownOnce.tsx';
import { EmployeeLog } from './staff/EmployeeLog.tsx';
import { EmployeeSheet } from './staff/EmployeeSheet.tsx';

/**
 * `rights` is the size of the whole catalog, so the columns are built anew once the list has
 * loaded. An employee with 3 permissions in a catalog of 12 reads "3 of 12".
 */
const columns = (rights: number): Column<Employee>[] => [
  { head: 'ID', key: 'username', phone: 'under' },
  { head: 'Name', key: 'owner_name', fills: true, phone: 'head' },
  { head: 'Mobile', key: 'mobile_no', phone: 'under' },
  { head: 'Status', key: 'status', phone: 'end' },
  {
    head: 'Can do',
    minor: true,
    cell: ({ perms }) => <span className="whitespace-nowrap">{`${perms.length} of ${rights}`}</span>,
  },
  {
    head: 'Last sign-in',
    minor: true,
    // Only null or undefined becomes 'never'; any other value goes to `dateText` as it is.
    cell: ({ last_login }) => <span className="whitespace-nowrap">{dateText(last_login ?? 'never')}</span>,
  },
];

/** A new employee has no number yet. */
type Dialog = { manage: number | undefined } | { log: Employee } | { details: SignInDetails };

/**
 * A component of its own, so that each row has its own `useAction`: while one employee is being
 * fetched, only his button is busy.
 */
function ManageButton({ onOpen }: { onOpen: () => Promise<void> }) {
  const { busy, run } = useAction();
  return (
    <Button size="small" kind="plain" busy={busy} onClick={() => run(onOpen)}>
      Manage
    </Button>
  );
}

/** The operator's employees, and what each of them may do. */
export default function AdminStaff() {
  const list = useLoad(() => callAdmin<StaffList>('staff_list', { _quiet: true }));
  // Null means that no dialog is open. `{ manage: undefined }` is an open dialog too: no row has
  // that id, so the sheet gets no employee and stands for a new one.
  const [open, setOpen] = useState<Dialog | null>(null);
  const close = () => setOpen(null);
  // His rights may have been changed since the page was opened. What was opened meanwhile stays.
  const manage = async (id: number) => {
    // Must be awaited before the dialog opens, since the sheet takes its employee from the rows of
    // this list.
    await list.reload();
    // The function form sees the state as it is after the wait, not as it was at the click. If a
    // log was opened during the reload, `opened` is not null and the log stays.
    setOpen((opened) => opened ?? { manage: id });
  };
  // A password that is shown once waits for nothing; otherwise the list is fresh before anybody is opened again.
  const done = async (details?: SignInDetails) => {
    // This takes the place of the sheet at once, because there is one state for all dialogs.
    if (details) setOpen({ details });
    await list.reload();
    // Going on to `close()` would throw away the password before it could be written down.
    if (details) return;
    close();
    toast('Saved.');
  };

  return (
    <div className="grid grid-cols-1 gap-3">
      <Loaded of={list}>
        {({ catalog, staff }) => (
          <>
            <Card className="flex flex-wrap items-center gap-x-6 gap-y-3">
              <p className="flex-1 basis-96 text-dense text-soft">
                An employee signs in with a password and an OTP every time, and confirms with his own PIN. He
                can only open the pages you tick. He never sees balances, profit, rates or providers, cannot
                move money, cannot change a user, a rate or a setting. Aadhaar and PAN numbers are hidden
                unless you allow them. Everything he opens or changes is written to his log.
              </p>
              <Button icon={Plus} onClick={() => setOpen({ manage: undefined })}>
                New employee
              </Button>
            </Card>
            <OfficeList
              label="Employees"
              rows={staff}
              columns={columns(Object.keys(catalog).length)}
              empty="No employees yet"
              actions={(employee) => (
                <>
                  <ManageButton onOpen={() => manage(employee.id)} />
                  <Button
                    size="small"
                    kind="plain"
                    title="What he did"
                    onClick={() => setOpen({ log: employee })}
                  >
                    Log
                  </Button>
                </>
              )}
            />
            {open && 'manage' in open && (
              <EmployeeSheet
                employee={staff.find(({ id }) => id === open.manage)}
                catalog={catalog}
                onDone={done}
                onClose={close}
              />
            )}
          </>
        )}
      </Loaded>
      {open && 'log' in open && <EmployeeLog employee={open.log} onClose={close} />}
      {open && 'details' in open && (
        <ShownOnce
          title="Login details (shown once)"
          warning="They were also sent to his mobile. Write them down now: they cannot be shown again."
          lines={[
            ['User ID:', open.details.username],
            ['Password:', open.details.password],
            ['PIN:', open.details.pin],
          ]}
          onClose={close}
        />
      )}
    </div>
  );
}
