/*
 * Draws the report's totals by user as a table of money in, money out and the net of both.
 * Pressing the name or the Entries button does the same thing: it calls show with the username,
 * which filters the ledger to that user.
 */
import { Button } from '../../kit/Button.tsx';
import { counted, dateText } from '../../kit/format.ts';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { personName } from '../../kit/people.ts';
import { OfficeList } from '../../office/OfficeList.tsx';
import { Lead, Note, type ViewProps } from './pieces.tsx';

/**
 * Neither the limit of 100 nor the order is made here. The sentence in count describes by_user as
 * it arrives and must change along with it.
 */
export const Users = ({ report, show }: ViewProps) => (
  <OfficeList
    label="Users"
    rows={report.by_user}
    keyOf={(row) => row.username}
    count="Top 100 users for these filters, biggest movement first. Tap a user to see every entry."
    empty="No users."
    step={100}
    columns={[
      {
        head: 'User',
        fills: true,
        phone: 'head',
        // The username stands in when personName gives nothing.
        cell: ({ username, owner_name, last_at }) => (
          <>
            <Lead className="truncate font-semibold hover:underline" onClick={() => show({ user: username })}>
              {personName(owner_name) || username}
            </Lead>
            <Note>
              {username} · last {dateText(last_at)}
            </Note>
          </>
        ),
      },
      { head: 'Money in', figures: true, cell: ({ credit }) => <MoneyText value={credit} /> },
      { head: 'Money out', figures: true, cell: ({ debit }) => <MoneyText value={debit} /> },
      {
        head: 'Net',
        figures: true,
        phone: 'end',
        // The amounts are turned into numbers first. In 500 and out 800 give a net of -300.
        cell: ({ credit, debit, n }) => (
          <span className="block text-right">
            <MoneyText value={Number(credit) - Number(debit)} />
            <Note>net · {counted(n, 'entry', 'entries')}</Note>
          </span>
        ),
      },
    ]}
    actions={({ username }) => (
      <Button kind="plain" size="small" onClick={() => show({ user: username })}>
        Entries
      </Button>
    )}
  />
);
