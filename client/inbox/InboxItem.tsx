/*
 * Draws one message of the inbox as a row with two buttons, one that opens it and one that removes
 * it. `notificationLook` decides the tag, the colour and the call to action; the row adds the age,
 * the text and the picture. It keeps no state: the parent says through `leaving` when the row
 * folds up, and must itself drop it from the list afterwards.
 */
import { ChevronRight, X } from 'lucide-react';
import { cx } from '../kit/cx.ts';
import { groupedMoney } from '../kit/format.ts';
import { IconButton } from '../kit/IconButton.tsx';
import { ImageWithFallback } from '../logos/Logo.tsx';
import { relativeTime } from './ages.ts';
import { accent, NotificationIcon } from './NotificationIcon.tsx';
import { notificationLook } from './notificationLook.ts';
import type { InboxMessage } from './notifications.ts';

/**
 * `position` is the place in the list and only staggers the entrance: row 3 waits 165 ms, and from
 * row 10 on the delay stays at 550 ms, so a long list doesn't trickle in.
 */
interface Props {
  message: InboxMessage;
  position: number;
  leaving: boolean;
  onOpen: () => void;
  onRemove: () => void;
}

/**
 * A leaving row shrinks its grid track from 1fr to 0fr within 300 ms. That closes the gap smoothly
 * only because the inner block has `min-h-0` and `overflow-hidden`; without them the content would
 * hold the row open. The remove button stands beside the large one, since buttons may not be
 * nested.
 */
export function InboxItem({ message, position, leaving, onOpen, onRemove }: Props) {
  // A look can carry a `cta` though the message has no link, as recharge notices do, so the row
  // asks for both before it shows one.
  const look = notificationLook(message);
  return (
    <li
      data-message
      style={{ ...accent(look.color), animationDelay: `${Math.min(position, 10) * 55}ms` }}
      className={cx(
        'grid animate-rise transition-all duration-300',
        leaving ? 'translate-x-10 grid-rows-[0fr] opacity-0' : 'grid-rows-[1fr]',
      )}
    >
      <div className="min-h-0 overflow-hidden px-1 pb-2">
        <article
          className={cx(
            'relative flex items-start rounded-card bg-card shadow-card',
            message.kind === 'offer' && 'bg-linear-to-r from-accent-tint to-transparent',
          )}
        >
          <button
            type="button"
            onClick={onOpen}
            className="flex min-w-0 flex-1 items-start gap-3.5 rounded-card py-4 pl-4 text-left -outline-offset-2"
          >
            <NotificationIcon n={message} />
            <span className="min-w-0 flex-1">
              <span className="flex items-center gap-1.5 text-soft text-xs">
                {look.tag} · {relativeTime(message.created_at)}
                {!message.read && (
                  <span role="img" aria-label="Unread" className="ml-1 size-2 rounded-full bg-brand" />
                )}
              </span>
              <b className={cx('block', message.read ? 'font-medium' : 'font-semibold')}>{message.title}</b>
              <span className="block whitespace-pre-line text-dense text-soft">
                {groupedMoney(message.body)}
              </span>
              {message.image && (
                <ImageWithFallback
                  src={message.image}
                  className="mt-2.5 max-h-60 w-full rounded-field object-cover"
                />
              )}
              {look.cta && message.link && (
                <span className="mt-1.5 inline-flex items-center gap-0.5 font-semibold text-brand text-dense">
                  {look.cta}
                  <ChevronRight aria-hidden className="size-4" />
                </span>
              )}
            </span>
          </button>
          <IconButton
            icon={X}
            label="Remove"
            onClick={onRemove}
            className="m-1.5 text-faint! -outline-offset-2"
          />
        </article>
      </div>
    </li>
  );
}
