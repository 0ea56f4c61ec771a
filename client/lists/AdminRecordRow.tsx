/*
 * Draws one record as a card: its head is a button with the title, amount and status, and a tap
 * puts the details and the row's controls below it. Head and opened part each work out the roles
 * from the same columns and row, so they agree on which column is the title.
 */
import { ChevronDown } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { isBlank, type RecordColumn, type Row } from '../kit/records.ts';
import { rolesOf } from '../kit/roles.ts';
import { Details } from './RecordCard.tsx';
import { content, detailsOf, RowControls, RowStatus, SignedAmount, tintOf, Under } from './recordParts.tsx';

interface Props {
  cols: RecordColumn[];
  row: Row;
  actions?: (row: Row) => ReactNode;
}

/** One line of the console on a phone; a tap opens the rest. */
export function AdminRecordRow({ cols, row, actions }: Props) {
  // Held by each row for itself, so several can stand open at once.
  const [open, setOpen] = useState(false);
  const roles = rolesOf(cols, row);
  const namesPerson = roles.title?.k === 'username' || roles.title?.k === 'owner_name';
  // Empty when the title is a name already. Otherwise "asha" and "Asha Stores" become "asha · Asha
  // Stores", a blank one is left out without its dot, and with both blank the line is not drawn.
  const who = namesPerson ? '' : [row.username, row.owner_name].filter((name) => !isBlank(name)).join(' · ');

  return (
    <article className={`${tintOf(row)} rounded-field shadow-card`}>
      <button
        type="button"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        className="flex min-h-14 w-full items-center gap-3 px-3.5 py-2.5 text-left"
      >
        <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-1">
          <span className="min-w-0 flex-1 basis-28 text-dense">
            <b className="block font-semibold">{roles.title && content(roles.title, row)}</b>
            {who && <span className="block text-soft text-sm">{who}</span>}
            <Under roles={roles} row={row} />
          </span>
          <span className="ml-auto grid justify-items-end gap-1">
            <SignedAmount roles={roles} row={row} />
            <RowStatus roles={roles} row={row} />
          </span>
        </span>
        <ChevronDown
          aria-hidden
          className={`size-4 shrink-0 text-faint transition ${open ? 'rotate-180' : ''}`}
        />
      </button>
      {open && <OpenPart cols={cols} row={row} actions={actions} />}
    </article>
  );
}

/**
 * Mounted only while the row is open, so state held inside its controls is lost on closing.
 */
function OpenPart({ cols, row, actions }: Props) {
  const roles = rolesOf(cols, row);
  return (
    <div className="grid grid-cols-1 gap-3 border-line border-t px-3.5 py-3">
      <Details of={detailsOf(roles, row, (column) => column === roles.title)} />
      <RowControls cols={cols} row={row} actions={actions} />
    </div>
  );
}
