/*
 * Shows the office's list in three uses, with a pretended service behind it. The chips choose how
 * that service behaves, and the choice goes down as a prop to `Desk` and `Pages`, whose `load`
 * waits for it before it filters the sample orders in memory. `Plain` needs no service: it hands
 * its rows over directly and moves a row from one list to another when it is refunded. So loading,
 * failure, paging, ticks and actions can all be seen without a server.
 */
import { useState } from 'react';
import { csvText } from '../../contract/csv.ts';
import { pause } from '../frame/pause.ts';
import { StatusPill } from '../kit/Badge.tsx';
import { Button } from '../kit/Button.tsx';
import { Chip, Chips } from '../kit/Chips.tsx';
import { formatMoney } from '../kit/format.ts';
import { JsonDetails } from '../kit/JsonDetails.tsx';
import type { Row } from '../kit/records.ts';
import { CsvButton } from '../office/CsvButton.tsx';
import { type Column, Who } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { PageTabs } from '../office/PageTabs.tsx';
import { DeedsShown, useDeeds } from '../office/useDeeds.tsx';
import { useList } from '../office/useList.ts';
import { useTicks } from '../office/useTicks.ts';
import { orders } from './records.ts';

/**
 * Shared by all the lists below. A column without `cell` names just the `key` of its value; Shop
 * builds its cell from two fields of the row.
 */
const COLUMNS: Column<Row>[] = [
  { head: 'Time', key: 'date_time' },
  { head: 'Shop', fills: true, cell: (row) => <Who name={row.owner_name} username={row.username} /> },
  { head: 'Number', key: 'number' },
  { head: 'Operator', key: 'operator', minor: true },
  { head: 'Amount', key: 'amount' },
  { head: 'Status', key: 'status' },
];

/**
 * The empty value stands for no filter and gets the label `all`; the others serve as value and
 * label alike.
 */
const STATES = ['', 'success', 'pending', 'refunded'].map((value) => ({ value, label: value || 'all' }));

/** What the service does with the next request. */
const SERVICES = {
  // Functions and not ready promises: each request starts its own wait or failure. A rejected
  // promise made here would already fail when the module loads.
  answers: () => Promise.resolve(),
  'is slow': () => pause(3000),
  fails: () => Promise.reject(new Error('The service did not answer.')),
};
/**
 * Taken from the keys, so a new behaviour gets its type and its chip from one added entry. The key
 * is also read out in the chip, as in "The service fails".
 */
type Service = keyof typeof SERVICES;

export function OfficeLists() {
  const [service, setService] = useState<Service>('answers');
  return (
    <section aria-label="The office's list" className="grid grid-cols-1 gap-2">
      <h2 className="font-semibold text-xl">The office's list</h2>
      <Chips label="The service">
        {(Object.keys(SERVICES) as Service[]).map((one) => (
          <Chip key={one} selected={one === service} onClick={() => setService(one)}>
            The service {one}
          </Chip>
        ))}
      </Chips>
      <PageTabs
        label="Kinds of list"
        tabs={[
          { value: 'story', label: 'With a story', page: <Desk service={service} /> },
          { value: 'pages', label: 'Pages and ticks', page: <Pages service={service} /> },
          { value: 'plain', label: 'Plain rows with buttons', page: <Plain /> },
        ]}
      />
    </section>
  );
}

/**
 * A list that grows by its limit, with search, filters, a sum and a file to download.
 */
function Desk({ service }: { service: Service }) {
  const list = useList({
    filters: { q: '', status: '', operator: '', from: '', to: '' },
    async load({ q, status, operator }, { limit }) {
      // Comes first, so that a failing service rejects the whole load and no rows are returned.
      await SERVICES[service]();
      // An empty filter passes every row, because each text includes and starts with the empty
      // text. The number may match anywhere, while status and operator match from their beginning.
      const found = orders.filter(
        (row) => row.number.includes(q) && row.status.startsWith(status) && row.operator.startsWith(operator),
      );
      // The sum runs over all that was found, not just the rows handed back: of 35 matches at a
      // limit of 30, 30 rows return with the sum of 35. `Number` keeps amounts given as text from
      // being strung together.
      return { rows: found.slice(0, limit), sum: found.reduce((sum, row) => sum + Number(row.amount), 0) };
    },
    limit: 30,
    most: 90,
  });
  // A function, so the text is made from the rows present when it is called. It covers the loaded
  // rows, not all matches, and is built from an empty list while there are none.
  const file = () =>
    csvText(list.rows ?? [], [
      ['Number', (row) => row.number],
      ['Amount', (row) => row.amount],
    ]);
  return (
    <OfficeList
      label="Recharges"
      of={list}
      search={{ key: 'q', placeholder: 'Search a number' }}
      filters={[
        { kind: 'days', label: 'Days', any: 'Any date' },
        {
          kind: 'select',
          key: 'operator',
          label: 'Operator',
          any: 'All operators',
          options: ['Jio', 'Airtel'],
        },
        { kind: 'chips', key: 'status', label: 'Status', options: STATES },
      ]}
      totals={[['Sum', formatMoney(list.data?.sum)]]}
      tools={<CsvButton name="orders.csv" text={file} />}
      columns={COLUMNS}
      story={(row) => ({
        title: formatMoney(row.amount),
        note: row.number,
        badge: <StatusPill s={row.status} />,
        body: <JsonDetails data={row} />,
      })}
    />
  );
}

function Pages({ service }: { service: Service }) {
  const ticks = useTicks();
  const list = useList({
    filters: { status: '' },
    async load({ status }, { limit, offset }) {
      await SERVICES[service]();
      const found = orders.filter((row) => row.status.startsWith(status));
      // `total` counts the matches before the cut, since the page alone cannot tell how many there
      // are. Offset 10 and limit 10 give the eleventh to the twentieth match; the last page may be
      // shorter.
      return { rows: found.slice(offset, offset + limit), total: found.length };
    },
    limit: 10,
    paged: true,
  });
  return (
    <OfficeList
      label="Sales"
      of={list}
      tabs={{ key: 'status', options: STATES }}
      columns={COLUMNS}
      ticks={ticks}
      totals={[['Ticked', ticks.keys.size]]}
    />
  );
}

function Plain() {
  // Keeps the row objects themselves. The waiting list leaves them out with `includes`, which
  // compares identity, so a copied row would stay in both lists.
  const [refunded, setRefunded] = useState<Row[]>([]);
  // One for all rows: while it is busy, the buttons of every row are disabled.
  const deeds = useDeeds(() => {});
  // Only asks; the row moves when `run` is called. The field name `reason` must match the one that
  // `run` takes apart.
  const refund = (row: Row) =>
    deeds.ask({
      title: 'Fail and refund',
      question: `Refund ${formatMoney(row.amount)} to ${row.username}?`,
      effect: 'The money goes back to the wallet. Here any PIN but 0000 will do.',
      action: `Refund ${formatMoney(row.amount)}`,
      danger: true,
      fields: [{ name: 'reason', label: 'Reason', least: 5 }],
      run({ t_pin, reason }) {
        // Thrown before the state changes, so a wrong PIN leaves the row waiting.
        if (t_pin === '0000') throw new Error('Wrong Transaction PIN!');
        // A new array, because React skips the render when it is given the same one again.
        setRefunded([...refunded, row]);
        return `Refunded: ${reason}`;
      },
    });
  return (
    <div className="grid grid-cols-1 gap-4">
      <OfficeList
        label="Waiting"
        rows={orders.filter((row) => row.status === 'pending' && !refunded.includes(row))}
        columns={COLUMNS}
        receipt={[]}
        actions={(row) => (
          <>
            <Button
              kind="plain"
              size="small"
              disabled={deeds.busy}
              onClick={() => deeds.act(() => 'Still pending.')}
            >
              Check
            </Button>
            <Button kind="danger" size="small" disabled={deeds.busy} onClick={() => refund(row)}>
              Refund…
            </Button>
          </>
        )}
      />
      <OfficeList label="Refunded" rows={refunded} columns={COLUMNS} empty="Nothing was refunded." />
      <OfficeList label="Loading" rows={null} columns={COLUMNS} />
      <DeedsShown of={deeds} />
    </div>
  );
}
