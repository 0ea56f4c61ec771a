/*
 * Shows which customers share shop links and lets the office stop them or allow them again. One
 * read of shop_shares brings the top senders, the totals and the stopped customers; the first
 * become the table's rows and the rest stays beside them in list.data. The table and the Stopped
 * card use the same toggle button, which sends shop_share_block through list.act.
 */
import type { Sender, Senders } from '../../../contract/shop-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { counted, formatMoney } from '../../kit/format.ts';
import { ListRow } from '../../kit/ListRow.tsx';
import { inWords } from '../../kit/words.ts';
import { type Column, Who } from '../../office/columns.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { type Desk, read } from './desk.ts';

/**
 * The singular word does two jobs: with an s it names the sender's property, and counted gets it
 * as it is. For 'click' the cell reads sender.clicks.
 */
const figure = (head: string, of: 'link' | 'click' | 'sale'): Column<Sender> => ({
  head,
  figures: true,
  phone: 'under',
  cell: (sender) => counted(sender[`${of}s`], of),
});

const COLUMNS: Column<Sender>[] = [
  {
    head: 'Sender',
    fills: true,
    phone: 'head',
    cell: ({ owner_name, username, usertype }) => (
      <Who name={owner_name || username} username={`${username} · ${inWords(usertype)}`} />
    ),
  },
  figure('Links', 'link'),
  figure('Clicks', 'click'),
  figure('Sales', 'sale'),
  { head: 'Earned', figures: true, phone: 'end', cell: ({ earned }) => formatMoney(earned) },
];

export function SendersTab({ change }: Desk) {
  const list = useList({
    async load() {
      // top is handed on as rows, the name the list takes its lines from; totals and blocked pass
      // through untouched.
      const { top, ...rest } = await read<Senders>('shop_shares');
      return { rows: top, ...rest };
    },
    keyOf: ({ user_id }) => user_id,
  });
  // Nothing is loaded at first, so blocked falls back to an empty list and the totals are counted
  // as 0.
  const { totals, blocked = [] } = list.data ?? {};
  // isBlocked is the present state and the button sends its opposite: a stopped customer gives
  // block '0', a sharing one '1'.
  const toggle = (user_id: number, isBlocked: boolean) => (
    <Button
      kind={isBlocked ? 'plain' : 'danger'}
      size="small"
      disabled={list.busy}
      onClick={() =>
        list.act(() =>
          change('shop_share_block', { user_id, block: isBlocked ? '0' : '1', reason: 'stopped by admin' }),
        )
      }
    >
      {isBlocked ? 'Allow again' : 'Stop sharing'}
    </Button>
  );
  return (
    <div className="grid grid-cols-1 gap-3">
      <p className="text-dense text-soft">
        Customers who shared links in the last 30 days. Many clicks and no sale can mean spam: Stop sharing
        for that customer (his old links then show "not active").
      </p>
      <OfficeList
        label="Senders"
        of={list}
        empty="No shared link was opened yet."
        count={`${counted(totals?.senders ?? 0, 'sender')} · ${counted(totals?.clicks ?? 0, 'click')}`}
        columns={COLUMNS}
        actions={(sender) => toggle(sender.user_id, sender.blocked === 1)}
      />
      {blocked.length > 0 && (
        <Card title="Stopped" aria-label="Stopped">
          {blocked.map(({ user_id, owner_name, username }) => (
            <ListRow
              key={user_id}
              title={`${owner_name || username} (${username})`}
              end={toggle(user_id, true)}
            />
          ))}
        </Card>
      )}
    </div>
  );
}
