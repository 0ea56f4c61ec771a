/*
 * Shows the member's support queries, with a badge on the card that sums them up. The caller owns
 * the load and passes its state in; Loaded gets that state, while the badge and the list read the
 * data from it directly. Card and items use the same test for an open query, so the count matches
 * the marks below it.
 */
import type { ComponentProps } from 'react';
import { Badge } from '../../kit/Badge.tsx';
import { Card } from '../../kit/Card.tsx';
import { dotted } from '../../kit/dotted.ts';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { dateText } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';

export interface Query {
  complaint_id: string;
  date: string;
  complaint_type: string;
  complaint_msg: string;
  tran_id: string | null;
  reply: string | null;
  state: 'answered' | 'pending';
}

/**
 * Anything but "answered" counts as open, so a further state added to the type would show as open
 * until this test is changed.
 */
const isOpen = ({ state }: Query) => state !== 'answered';

/**
 * The reply box depends on the reply and the badge on the state, so a query can show a reply and
 * still be marked open. Line breaks in the message and the reply are kept by whitespace-pre-line.
 */
function QueryItem({ query }: { query: Query }) {
  const { complaint_type, complaint_msg, date, tran_id, reply } = query;
  return (
    <li className="py-3 first:pt-0 last:pb-0">
      <div className="flex items-center justify-between gap-3">
        <h3 className="min-w-0 font-semibold">{complaint_type}</h3>
        {isOpen(query) ? <Badge tone="wait">Open</Badge> : <Badge tone="ok">Answered</Badge>}
      </div>
      <p className="selectable text-faint text-sm">{dotted(dateText(date), tran_id)}</p>
      <p className="selectable mt-1.5 whitespace-pre-line">{complaint_msg}</p>
      {reply && (
        <div className="mt-2.5 rounded-field bg-brand-tint px-3.5 py-2.5">
          <p className="font-semibold text-brand text-sm">Reply from support</p>
          <p className="selectable whitespace-pre-line">{reply}</p>
        </div>
      )}
    </li>
  );
}

export function MyQueries({ queries }: { queries: ComponentProps<typeof Loaded<Query[] | null>>['of'] }) {
  // While no data is there the list is empty, and the length test below then leaves out the badge,
  // which would otherwise say "all answered" during loading.
  const all = queries.data ?? [];
  const open = all.filter(isOpen).length;
  // Of three queries with one answered, the badge says "2 open".
  const badge = open ? <Badge tone="wait">{open} open</Badge> : <Badge tone="ok">all answered</Badge>;
  return (
    <Card title="My queries" action={all.length > 0 && badge}>
      <Loaded of={queries}>
        {() =>
          all.length ? (
            <ul className="divide-y divide-line">
              {all.map((query) => (
                <QueryItem key={query.complaint_id} query={query} />
              ))}
            </ul>
          ) : (
            <EmptyState icon="💬" title="You have not raised any query yet." />
          )
        }
      </Loaded>
    </Card>
  );
}
