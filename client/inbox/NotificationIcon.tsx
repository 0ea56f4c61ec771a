import type { CSSProperties } from 'react';
import { ImageWithFallback } from '../logos/Logo.tsx';
import { isPlain, notificationLook } from './notificationLook.ts';
import type { InboxMessage } from './notifications.ts';

const MIXES = globalThis.CSS?.supports('color', 'color-mix(in srgb, red, red)');

/** A colour as the accent of what lies below; the bright ones are darkened until they show on white. */
export const accent = (color: string) =>
  ({ '--accent': MIXES ? `color-mix(in srgb, ${color} 78%, black)` : color }) as CSSProperties;

export type Shown = Pick<InboxMessage, 'kind' | 'title' | 'body' | 'link' | 'admin'>;

/** The round mark of a message: the operator's logo, our own for a plain broadcast, or an icon. */
export function NotificationIcon({ n }: { n: Shown }) {
  const look = notificationLook(n);
  const picture = look.logo ?? (n.admin && isPlain(n.kind, look) ? '/brand/kavro-icon.png' : undefined);
  const icon = <look.Icon aria-hidden size={22} />;
  return (
    <span className="relative shrink-0" style={accent(look.color)}>
      <span className="grid size-11 place-items-center overflow-hidden rounded-full bg-accent-tint text-accent">
        {picture ? (
          <ImageWithFallback key={picture} src={picture} fallback={icon} className="size-full" />
        ) : (
          icon
        )}
      </span>
      {look.badge && (
        <span
          className="absolute -right-1 -bottom-1 grid size-5 place-items-center rounded-full bg-(--accent) text-white ring-2 ring-card"
          style={accent(look.badge.color)}
        >
          <look.badge.Icon aria-hidden size={12} strokeWidth={3} />
        </span>
      )}
    </span>
  );
}
