import { useCallback, useEffect, useRef, useState } from 'react';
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

const tell = (action: string, params: object) => callApi('notify', action, { ...params, _quiet: true });
const ignored = () => {};

/** The inbox as one tab shows it, and what the person does with it. */
export function useInbox(tab: InboxTab) {
  const [inbox, setInbox] = useState<Inbox>({ items: null, unread: 0, total: 0 });
  const [error, setError] = useState('');
  const [loading, setLoading] = useState(false);
  const [leaving, setLeaving] = useState<ReadonlySet<number>>(new Set());
  /** Counts what was asked or changed: an answer that is older than the last change is dropped. */
  const step = useRef(0);
  const settled = useRef(true);
  settled.current = !loading && leaving.size === 0;

  const load = useCallback(
    async (offset = 0) => {
      step.current += 1;
      const asked = step.current;
      setLoading(true);
      try {
        const page = (await tell('list', { kind: tab, limit: PAGE, offset })) as Page;
        if (asked !== step.current) return;
        setInbox(({ items }) => {
          const shown = offset > 0 ? (items ?? []) : [];
          const known = new Set(shown.map(({ id }) => id));
          return { ...page, items: [...shown, ...page.items.filter(({ id }) => !known.has(id))] };
        });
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
