/*
 * Fetches new messages for the signed-in user and shows the fresh ones as a stack of toasts.
 * Polling and pushes run as separate effects bound to the user's id, and the toasts themselves are
 * read from the shared store through `useToasts`. News about KYC refreshes the session.
 */
import { useContext, useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { LockedContext } from '../frame/locked.ts';
import { useAuth } from '../frame/session.tsx';
import { overlay } from '../kit/page.tsx';
import './inbox.css';
import { dropPoll, kycNews, pollNotifications, useToasts } from './notifications.ts';
import { openLink } from './openLink.ts';
import { receivePushes } from './push.ts';
import { everyWhileVisible } from './whileVisible.ts';

const Toast = overlay(() => import('./Toast.tsx'));

const POLL_EVERY = 12_000;

/**
 * An undefined id switches polling off. When the id changes, React runs the cleanup before the
 * next start, so the timers of two users don't overlap.
 */
function usePolling(userId: number | undefined) {
  useEffect(() => {
    if (userId === undefined) return;
    // Also runs when the page is being hidden, as `visibilitychange` fires both ways; the check of
    // `document.hidden` makes that call do nothing.
    const poll = () => void (document.hidden || pollNotifications());
    poll();
    const stop = everyWhileVisible(POLL_EVERY, poll);
    document.addEventListener('visibilitychange', poll);
    window.addEventListener('focus', poll);
    return () => {
      stop();
      dropPoll();
      document.removeEventListener('visibilitychange', poll);
      window.removeEventListener('focus', poll);
    };
  }, [userId]);
}

function usePushes(userId: number | undefined) {
  const navigate = useNavigate();
  // The ref lets the push subscription call the latest `navigate` without subscribing anew
  // whenever that function changes.
  const open = useRef((path: string) => openLink(path, navigate));
  open.current = (path) => openLink(path, navigate);
  useEffect(() => {
    // What `receivePushes` returns becomes the cleanup of the effect.
    if (userId !== undefined) return receivePushes(userId, (path) => open.current(path));
  }, [userId]);
}

/** Keeps the inbox up to date while somebody is signed in, and shows what has just arrived. */
export function NotificationToasts() {
  const { user, refresh } = useAuth();
  const userId = user?.user_id;
  // What was shut until the office had decided opens without a reload.
  useEffect(() => kycNews.watch(refresh), [refresh]);
  // While locked, polling stops but pushes stay on.
  usePolling(useContext(LockedContext) ? undefined : userId);
  usePushes(userId);
  const toasts = useToasts();
  // Must stay below the hooks, which have to run on every render.
  if (toasts.length === 0) return null;
  return (
    <section
      aria-label="New notifications"
      aria-live="polite"
      className="pointer-events-none fixed inset-x-3 top-[calc(12px+env(safe-area-inset-top))] z-news mx-auto grid max-w-[480px] gap-2 print:hidden"
    >
      {toasts.map((message, at) => (
        <Toast key={message.id} message={message} at={at} />
      ))}
    </section>
  );
}
