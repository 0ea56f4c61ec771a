import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { callApi } from '../frame/api.ts';
import { messageOf } from '../kit/loads.ts';
import { type InboxMessage, setUnreadCount, unreadCount } from './notifications.ts';
import { everyWhileVisible } from './whileVisible.ts';

export type InboxTab = 'all' | 'admin' | 'activity';
type Page = { items: InboxMessage[]; unread: number; total: number };
type Inbox = { items: InboxMessage[] | null; unread: number; total: number };

const PAGE = 30;
const REFRESH_EVERY = 15_000;
/** How long a removed message takes to leave the screen. */
const LEAVING = 320;

type Place = { row: Element; top: number } | undefined;

const topOf = (row: Element) => row.getBoundingClientRect().top;

/** Where the first message stands that is in sight. */
function placeOfFirstSeen(): Place {
  const row = [...document.querySelectorAll('[data-message]')].find((one) => topOf(one) > 0);
  return row && { row, top: topOf(row) };
}

const tell = (action: string, params: object) => callApi('notify', action, { ...params, _quiet: true });
const ignored = () => {};

/** A later page goes below what is shown, a fresh first one in the place of its top. Newest first, as ids count. */
export function joined(shown: InboxMessage[], page: InboxMessage[], offset: number): InboxMessage[] {
  const paged = new Set(page.map(({ id }) => id));
  if (offset > 0) return [...shown.filter(({ id }) => !paged.has(id)), ...page];
  // Where the two don't meet, messages between them are missing.
  const meet = shown.some(({ id }) => paged.has(id));
  return meet && page.length === PAGE ? [...page, ...shown.filter(({ id }) => id < page.at(-1)!.id)] : page;
}

/** The inbox as one tab shows it, and what the person does with it. */
export function useInbox(tab: InboxTab) {
  const [inbox, setInbox] = useState<Inbox>({ items: null, unread: 0, total: 0 });
  const [error, setError] = useState('');
  const [loading, setLoading] = useState(false);
  const [leaving, setLeaving] = useState<ReadonlySet<number>>(new Set());
  /** Counts what was asked or changed: an answer that is older than the last change is dropped. */
  const step = useRef(0);
  const settled = useRef(true);
  const hold = useRef<Place>(undefined);
  // What arrives above it must not push away what somebody reads or is about to tap.
  useLayoutEffect(() => {
    if (hold.current?.row.isConnected) scrollBy(0, topOf(hold.current.row) - hold.current.top);
    hold.current = undefined;
  });
  settled.current = !loading && leaving.size === 0;

  const load = useCallback(
    async (offset = 0) => {
      step.current += 1;
      const asked = step.current;
      setLoading(true);
      try {
        const page = (await tell('list', { kind: tab, limit: PAGE, offset })) as Page;
        if (asked !== step.current) return;
        hold.current = offset === 0 ? placeOfFirstSeen() : undefined;
        setInbox(({ items }) => ({ ...page, items: joined(items ?? [], page.items, offset) }));
        setUnreadCount(page.unread);
        setError('');
      } catch (failure) {
        if (asked !== step.current) return;
        setError(messageOf(failure));
        setInbox((before) => ({ ...before, items: before.items ?? [] }));
      }
      setLoading(false);
    },
    [tab],
  );

  const change = (next: (before: Inbox) => Inbox) => {
    step.current += 1;
    setLoading(false);
    setInbox(next);
  };

  useEffect(() => {
    setInbox((before) => ({ ...before, items: null }));
    void load();
    return everyWhileVisible(REFRESH_EVERY, () => {
      if (settled.current) void load();
    });
  }, [load]);

  function markRead(message: InboxMessage) {
    if (message.read) return;
    change(({ items, unread, total }) => ({
      items: items?.map((item) => (item.id === message.id ? { ...item, read: true } : item)) ?? null,
      unread: Math.max(0, unread - 1),
      total,
    }));
    setUnreadCount(inbox.unread - 1);
    tell('read', { id: message.id }).catch(ignored);
  }

  function markAllRead() {
    change(({ items, total }) => ({
      items: items?.map((item) => ({ ...item, read: true })) ?? null,
      unread: 0,
      total,
    }));
    setUnreadCount(0);
    tell('read', { all: 1 }).catch(ignored);
  }

  function remove(message: InboxMessage) {
    if (leaving.has(message.id)) return;
    setLeaving((before) => new Set(before).add(message.id));
    tell('delete', { id: message.id }).catch(ignored);
    setTimeout(() => {
      change(({ items, unread, total }) => ({
        items: items?.filter((item) => item.id !== message.id) ?? null,
        unread: Math.max(0, unread - (message.read ? 0 : 1)),
        total: Math.max(0, total - 1),
      }));
      setLeaving((before) => new Set([...before].filter((id) => id !== message.id)));
      if (!message.read) setUnreadCount(unreadCount() - 1);
    }, LEAVING);
  }

  function clear() {
    setLeaving(new Set(inbox.items?.map(({ id }) => id)));
    setTimeout(() => {
      change(() => ({ items: [], unread: 0, total: 0 }));
      setLeaving(new Set());
      setUnreadCount(0);
      tell('clear', {}).catch((failure) => setError(messageOf(failure)));
    }, LEAVING);
  }

  const loadMore = () => load(inbox.items?.length);
  return { ...inbox, error, loading, leaving, loadMore, markRead, markAllRead, remove, clear };
}
