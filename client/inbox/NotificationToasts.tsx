import { X } from 'lucide-react';
import { type CSSProperties, useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { callApi } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { cx } from '../kit/cx.ts';
import { IconButton } from '../kit/IconButton.tsx';
import './inbox.css';
import { accent } from './NotificationIcon.tsx';
import { notificationLook } from './notificationLook.ts';
import {
  dismissToast,
  type InboxMessage,
  pollNotifications,
  resetNotifications,
  setUnreadCount,
  unreadCount,
  useToasts,
} from './notifications.ts';
import { openLink } from './openLink.ts';
import { receivePushes } from './push.ts';
import { ToastFace } from './ToastFace.tsx';
import { everyWhileVisible } from './whileVisible.ts';

const POLL_EVERY = 12_000;

function usePolling(userId: number | undefined) {
  useEffect(() => {
    if (userId === undefined) return;
    resetNotifications();
    const poll = () => void (document.hidden || pollNotifications());
    poll();
    const stop = everyWhileVisible(POLL_EVERY, poll);
    document.addEventListener('visibilitychange', poll);
    window.addEventListener('focus', poll);
    return () => {
      stop();
      document.removeEventListener('visibilitychange', poll);
      window.removeEventListener('focus', poll);
    };
  }, [userId]);
}

function usePushes(userId: number | undefined) {
  const navigate = useNavigate();
  const open = useRef((path: string) => openLink(path, navigate));
  open.current = (path) => openLink(path, navigate);
  useEffect(() => {
    if (userId !== undefined) return receivePushes(userId, (path) => open.current(path));
  }, [userId]);
}

/** Keeps the inbox up to date while somebody is signed in, and shows what has just arrived. */
export function NotificationToasts() {
  const userId = useAuth().user?.user_id;
  usePolling(userId);
  usePushes(userId);
  const toasts = useToasts();
  if (toasts.length === 0) return null;
  return (
    <section
      aria-label="New notifications"
      aria-live="polite"
      className="pointer-events-none fixed inset-x-3 top-[calc(12px+env(safe-area-inset-top))] z-toast mx-auto grid max-w-[480px] gap-2 print:hidden"
    >
      {toasts.map((message, at) => (
        <Toast key={message.id} message={message} at={at} />
      ))}
    </section>
  );
}

/** On a phone they lie on one another: three in a row would cover the field that somebody types into. */
function Toast({ message, at }: { message: InboxMessage; at: number }) {
  const navigate = useNavigate();
  const look = notificationLook(message);
  const open = () => {
    void callApi('notify', 'read', { id: message.id, _quiet: true }).catch(() => {});
    setUnreadCount(unreadCount() - 1);
    dismissToast(message.id);
    openLink(message.link || '/user/notifications', navigate);
  };
  return (
    <div
      style={{ ...accent(look.color), zIndex: -at, '--behind': at } as CSSProperties}
      className={cx(
        'pointer-events-auto relative flex animate-rise items-start overflow-hidden rounded-card border border-line bg-card shadow-lift',
        'max-wide:translate-y-[calc(var(--behind)*7px)] max-wide:scale-x-[calc(1-var(--behind)*0.04)] max-wide:[grid-area:1/1]',
      )}
    >
      <button
        type="button"
        onClick={open}
        className="flex min-w-0 flex-1 items-start gap-3 rounded-card py-3.5 pl-3.5 text-left -outline-offset-2"
      >
        <ToastFace message={message} />
      </button>
      <IconButton
        icon={X}
        label="Dismiss"
        onClick={() => dismissToast(message.id)}
        className="m-1 text-faint! -outline-offset-2"
      />
      <span
        aria-hidden
        className="absolute inset-x-0 bottom-0 h-[3px] origin-left animate-[run-down_8s_linear_forwards] bg-accent"
      />
    </div>
  );
}
