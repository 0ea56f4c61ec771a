/*
 * Shows one fresh message as a card that can be opened or dismissed. Its colour comes from
 * `notificationLook`, its content from `ToastFace`, and both buttons take it out of the shared
 * store with `dismissToast`. Its place in the stack comes in as `at`, where 0 is the front.
 */
import { X } from 'lucide-react';
import type { CSSProperties } from 'react';
import { useNavigate } from 'react-router';
import { callApi } from '../frame/api.ts';
import { cx } from '../kit/cx.ts';
import { IconButton } from '../kit/IconButton.tsx';
import { relativeTime } from './ages.ts';
import { accent } from './NotificationIcon.tsx';
import { notificationLook } from './notificationLook.ts';
import { dismissToast, type InboxMessage, setUnreadCount, unreadCount } from './notifications.ts';
import { linkOf, openLink } from './openLink.ts';
import { ToastFace } from './ToastFace.tsx';

/** On a phone they lie on one another: three in a row would cover the field that somebody types into. */
export default function Toast({ message, at }: { message: InboxMessage; at: number }) {
  const navigate = useNavigate();
  const look = notificationLook(message);
  // Nothing here waits for the server: the call runs on its own and its failure is swallowed, so
  // the tap leads on at once even when offline. The unread count is lowered locally for the same
  // reason.
  const open = () => {
    void callApi('notify', 'read', { id: message.id, _quiet: true }).catch(() => {});
    setUnreadCount(unreadCount() - 1);
    dismissToast(message.id);
    // A message without a link opens the inbox instead.
    openLink(linkOf(message) || '/user/notifications', navigate);
  };
  // On narrow screens the toasts share one grid cell, and `--behind` makes the rear ones peek out:
  // number 2 sits 14px lower at 92% of the width. The strip at the front only draws eight seconds
  // running down; it dismisses nothing itself.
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
        <ToastFace message={message} age={relativeTime(message.created_at).replace('Just now', 'now')} />
      </button>
      <IconButton
        icon={X}
        label="Dismiss"
        onClick={() => dismissToast(message.id)}
        className="m-1 text-faint! -outline-offset-2"
      />
      {at === 0 && (
        <span
          aria-hidden
          className="absolute inset-x-0 bottom-0 h-[3px] origin-left animate-[run-down_8s_linear_forwards] bg-accent"
        />
      )}
    </div>
  );
}
