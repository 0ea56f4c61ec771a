import { Smartphone } from 'lucide-react';
import { useState } from 'react';
import { StatusPill } from '../kit/Badge.tsx';
import { BalanceStrip } from '../kit/BalanceStrip.tsx';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { Chip, Chips } from '../kit/Chips.tsx';
import { type DataColumn, DataTable } from '../kit/DataTable.tsx';
import { dateText, formatFigure } from '../kit/format.ts';
import { JsonDetails } from '../kit/JsonDetails.tsx';
import type { Row } from '../kit/records.ts';
import { Timeline } from '../kit/Timeline.tsx';
import { WithStory } from '../kit/WithStory.tsx';
import { RecordList } from '../lists/RecordList.tsx';
import { operatorLogo } from '../logos/Logo.tsx';
import { movementColumns, movements, orderColumns, orders } from './records.ts';
import { Shown } from './Shown.tsx';

const CONSOLE: DataColumn<Row>[] = [
  { head: 'Time', cell: (row) => dateText(row.date_time), phone: 'under' },
  {
    head: 'Shop',
    phone: 'head',
    cell: (row) => (
      <>
        <b className="font-semibold">{row.owner_name}</b> <span className="text-faint">{row.username}</span>
      </>
    ),
  },
  { head: 'Operator', cell: (row) => row.operator, phone: 'under', fills: true },
  { head: 'Number', cell: (row) => row.number },
  { head: 'Amount', cell: (row) => formatFigure(row.amount), figures: true, phone: 'end' },
  { head: 'Status', cell: (row) => <StatusPill s={row.status} />, phone: 'end' },
];

const LOOK = { icon: Smartphone, color: '#0f766e', logo: operatorLogo };

export const Lists = () => (
  <>
    <section aria-label="A list of records" className="grid grid-cols-1 gap-2">
      <h2 className="font-semibold text-xl">A list of records</h2>
      <Orders />
    </section>
    <Shown title="The same as cards">
      <RecordList cards cols={orderColumns} rows={orders.slice(0, 4)} look={LOOK} />
    </Shown>
    <Shown title="A ledger">
      <BalanceStrip rows={movements} note="Today" />
      <RecordList cards cols={movementColumns} rows={movements} />
      <RecordList cols={movementColumns} rows={[]} />
    </Shown>
    <section className="grid grid-cols-1 gap-2">
      <h2 className="font-semibold text-xl">The operator's list with a story</h2>
      <Console />
    </section>
    <Shown title="Story and details">
      <Card title="Order 260105150351">
        <Story />
      </Card>
      <Card title="Answer">
        <JsonDetails
          data={{ status: 'PENDING', result: { operatorRef: 'BR0009', docs: ['pan', 'photo'] } }}
        />
      </Card>
    </Shown>
  </>
);

function Orders() {
  const [status, setStatus] = useState('');
  return (
    <>
      <Chips label="Status">
        {['', 'success', 'pending', 'refunded'].map((one) => (
          <Chip key={one} selected={status === one} onClick={() => setStatus(one)}>
            {one || 'all'}
          </Chip>
        ))}
      </Chips>
      <RecordList
        cols={orderColumns}
        rows={orders.filter((row) => !status || row.status === status)}
        look={LOOK}
      />
    </>
  );
}

function Console() {
  const [chosen, setChosen] = useState<Row | null>(null);
  return (
    <WithStory
      onClose={() => setChosen(null)}
      story={
        chosen && {
          title: `₹${chosen.amount}`,
          note: `${chosen.operator} · ${chosen.number}`,
          badge: <StatusPill s={chosen.status} />,
          body: <Story />,
          foot: (
            <div className="flex flex-wrap gap-2 *:grow">
              <Button full>Ask the provider</Button>
              <Button kind="plain">Resend…</Button>
              <Button kind="danger">Fail and refund…</Button>
              <p className="text-faint text-sm">
                Fail and refund gives ₹839.67 back to {chosen.owner_name}. No commission was paid yet.
              </p>
            </div>
          ),
        }
      }
    >
      <DataTable
        label="Recharges"
        columns={CONSOLE}
        rows={orders.slice(0, 8)}
        keyOf={(row) => row.id}
        onOpen={setChosen}
        opened={chosen?.id}
      />
    </WithStory>
  );
}

const Story = () => (
  <Timeline
    steps={[
      { title: 'Wallet debited ₹839.67', note: '15:03:51 · Mobile Point, balance ₹4,120.33' },
      { title: 'Sent to Demo Recharge', note: '15:03:51 · code AT, answered in 412 ms' },
      { title: 'Answer: PENDING', note: '15:03:52 · "Request accepted"' },
      { title: 'Next check by itself', note: '15:05:52 · in 1 min 20 s', tone: 'wait', ahead: true },
    ]}
  />
);
