/*
 * Shows the inbox as a page: a header with the unread count, tabs that filter, and the messages
 * under headings by day. `useInbox` holds the messages and does the work on them; the page itself
 * keeps only the chosen tab and whether the question before clearing is open. Changing the tab
 * hands the new value to `useInbox`, and a tap on a row marks the message read and then follows
 * its link.
 */
import { Bell, BellOff } from 'lucide-react';
import { Fragment, useState } from 'react';
import { useNavigate } from 'react-router';
import { MOST_COUNTED } from '../../contract/inbox.ts';
import { Button } from '../kit/Button.tsx';
import { ConfirmDialog } from '../kit/ConfirmDialog.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { dayLabel } from './ages.ts';
import { CountBadge } from './CountBadge.tsx';
import { InboxItem } from './InboxItem.tsx';
import './inbox.css';
import type { InboxMessage } from './notifications.ts';
import { linkOf, openLink } from './openLink.ts';
import { type InboxTab, useInbox } from './useInbox.ts';

/**
 * The values go to `useInbox` as its filter, so they must be members of `InboxTab`; the labels are
 * free to change.
 */
const tabs: ReadonlyArray<{ value: InboxTab; label: string }> = [
  { value: 'all', label: 'All' },
  { value: 'admin', label: 'Offers & updates' },
  { value: 'activity', label: 'Activity' },
];

export default function Notifications() {
  const navigate = useNavigate();
  const [tab, setTab] = useState<InboxTab>('all');
  // True while the dialog asks, not while messages are being removed.
  const [clearing, setClearing] = useState(false);
  const inbox = useInbox(tab);
  const { items, unread, total } = inbox;

  // Marks the message first, because following the link may take this page off the screen.
  const open = (message: InboxMessage) => {
    inbox.markRead(message);
    openLink(linkOf(message), navigate);
  };
  // `items` has three states: missing shows the loading block, empty the hint, and filled the
  // list. "Load more" stays as long as fewer messages are loaded than `total` counts. The unread
  // number is capped twice: the badge on the bell turns to "9+" from 10 on, while the sentence
  // beside it gets its plus sign once `MOST_COUNTED` is reached.
  return (
    // The list keeps its own place when news arrives; the browser's help would move it twice.
    <div className="grid max-w-[720px] grid-cols-1 gap-4 [overflow-anchor:none]">
      <header className="flex flex-wrap items-center gap-x-3.5 gap-y-2 rounded-card bg-card p-4 shadow-card">
        <span className="relative grid size-12 place-items-center rounded-full bg-brand-tint text-brand">
          <Bell aria-hidden className="size-5.5" />
          <CountBadge count={unread} upTo={9} className="absolute -top-1 -right-1 bg-bad text-card" />
        </span>
        <p className="min-w-0 flex-1">
          <span className="block text-soft text-xs">Inbox</span>
          <b className="font-semibold">
            {unread > 0
              ? `${unread}${unread >= MOST_COUNTED ? '+' : ''} new notification${unread > 1 ? 's' : ''}`
              : 'You are all caught up'}
          </b>
        </p>
        <div className="flex gap-2 max-wide:w-full max-wide:*:flex-1">
          <Button kind="plain" disabled={unread === 0} onClick={inbox.markAllRead}>
            Mark all read
          </Button>
          <Button kind="plain" disabled={total === 0} onClick={() => setClearing(true)}>
            Clear all
          </Button>
        </div>
      </header>
      <div className="sliding-tabs">
        <Tabs label="Notifications" tabs={tabs} value={tab} onChange={setTab} />
      </div>
      <ErrorBox msg={inbox.error} />
      {!items && <LoadingBlock />}
      {items?.length === 0 && (
        <EmptyState
          icon={BellOff}
          title="No notifications"
          text="Offers from us, recharge results and wallet activity will show up here."
        />
      )}
      {items && items.length > 0 && (
        <ul className="-mx-1">
          {items.map((message, position) => {
            // A heading appears where the day's label differs from that of the message before.
            // This relies on the messages coming in order of time; mixed days would repeat their
            // headings. Messages of one day share one: today, today, yesterday gives two headings
            // for three rows.
            const day = dayLabel(message.created_at);
            // Undefined for the first row, which therefore gets a heading in any case.
            const previous = items[position - 1];
            return (
              <Fragment key={message.id}>
                {(!previous || dayLabel(previous.created_at) !== day) && (
                  <li className="px-1 pt-2 pb-2 font-semibold text-dense text-soft">
                    <h2>{day}</h2>
                  </li>
                )}
                <InboxItem
                  message={message}
                  position={position}
                  leaving={inbox.leaving.has(message.id)}
                  onOpen={() => open(message)}
                  onRemove={() => inbox.remove(message)}
                />
              </Fragment>
            );
          })}
        </ul>
      )}
      {items && items.length < total && (
        <Button
          kind="plain"
          disabled={inbox.loading}
          onClick={inbox.loadMore}
          className="justify-self-center"
        >
          Load more
        </Button>
      )}
      <ConfirmDialog
        open={clearing}
        onClose={() => setClearing(false)}
        title="Clear all"
        action="Clear all"
        danger
        onConfirm={inbox.clear}
      >
        Remove all notifications? This cannot be undone.
      </ConfirmDialog>
    </div>
  );
}
