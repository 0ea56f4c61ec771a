/*
 * Shows token orders by period, with counters and status chips above them. DayHistory passes its
 * rows to summary for the figures and to shown for the list, and both divide them by the same
 * grouping. The chosen chip is state held here and narrows only the list, so the counters and chip
 * counts go on describing all the rows passed in.
 */
import { Tickets } from 'lucide-react';
import { useState } from 'react';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { formatCount, formatMoney } from '../../kit/format.ts';
import type { Row } from '../../kit/records.ts';
import { sumOfAmounts } from '../../kit/records.ts';
import { DayHistory } from '../../lists/DayHistory.tsx';
import { tokenColumns } from '../columns.ts';
import { Counters } from '../pieces.tsx';

/**
 * A status that matches neither pattern, an empty one included, counts as Pending, so each row
 * falls in exactly one group. "Rejected" counts as Failed.
 */
function groupOf({ status }: Row) {
  if (/success/i.test(status)) return 'Success';
  return /fail|reject/i.test(status) ? 'Failed' : 'Pending';
}

const within = (rows: Row[], group: string) =>
  group === 'All' ? rows : rows.filter((row) => groupOf(row) === group);

export function TokenHistory() {
  const [chosen, choose] = useState('All');

  function summary(rows: Row[]) {
    const bought = within(rows, 'Success');
    // Number keeps text quantities from being joined: '2' and '10' add up to 12, not '0210'.
    const tokens = bought.reduce((sum, { qty }) => sum + Number(qty), 0);
    return (
      <>
        <Counters
          of={[
            ['Orders', rows.length],
            ['Tokens bought', formatCount(tokens)],
            ['Spent', formatMoney(sumOfAmounts(bought))],
          ]}
        />
        <Chips label="Filter by status">
          {['All', 'Success', 'Pending', 'Failed'].map((group) => (
            <Chip
              key={group}
              selected={group === chosen}
              count={within(rows, group).length}
              onClick={() => choose(group)}
            >
              {group}
            </Chip>
          ))}
        </Chips>
      </>
    );
  }
  return (
    <DayHistory
      module="tokens"
      action="history"
      search="Search order ID, PSA ID or name"
      cols={tokenColumns}
      look={{ icon: Tickets, color: '#ea580c' }}
      summary={summary}
      shown={(rows) => within(rows, chosen)}
      empty={(searched) => `Nothing found for this period${searched ? ' and search' : ''}.`}
    />
  );
}
