/*
 * Shows sample records as a table, as cards and as a ledger, then the office's lists, a timeline
 * and a block of JSON. The rows and columns come from `records.ts`, so the lists differ by their
 * props and not by their data. Just `Orders` holds state here: its chips choose a status and the
 * rows are filtered at each render.
 */
import { Smartphone } from 'lucide-react';
import { useState } from 'react';
import { BalanceStrip } from '../kit/BalanceStrip.tsx';
import { Card } from '../kit/Card.tsx';
import { Chip, Chips } from '../kit/Chips.tsx';
import { JsonDetails } from '../kit/JsonDetails.tsx';
import { Timeline } from '../kit/Timeline.tsx';
import { RecordList } from '../lists/RecordList.tsx';
import { operatorLogo } from '../logos/Logo.tsx';
import { OfficeLists } from './OfficeLists.tsx';
import { movementColumns, movements, orderColumns, orders } from './records.ts';
import { Shown } from './Shown.tsx';

/**
 * Outside the components, so both lists of orders get the very same object at each render.
 */
const LOOK = { icon: Smartphone, color: '#0f766e', logo: operatorLogo };

/**
 * The ledger is drawn a second time with no rows, to show what an empty list looks like.
 */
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
    <OfficeLists />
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
  // An empty status lets every order through, and its chip reads `all`; any other value must equal
  // the row's status exactly.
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

/**
 * All text is fixed, the countdown too. The figures fit together: 4,120.33 after a debit of 839.67
 * means 4,960.00 before, and the next check stands two minutes after the answer.
 */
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
