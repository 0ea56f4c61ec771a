/*
 * Fills the place of a list or page that has nothing to show, with an icon, a title and, where
 * given, a text and an action.
 */
import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';

interface Props {
  title: string;
  /** What to do next. */
  text?: ReactNode;
  /** An icon, or an emoji. */
  icon?: LucideIcon | string;
  action?: ReactNode;
}

/**
 * Renamed with a capital because JSX takes a lower-case `icon` for an HTML tag.
 */
export function EmptyState({ title, text, icon: Icon = '🗂️', action }: Props) {
  return (
    <div className="grid justify-items-center gap-1.5 px-6 py-12 text-center">
      <span
        aria-hidden
        className="mb-2 grid size-16 place-items-center rounded-full bg-sunk text-2xl text-soft"
      >
        {typeof Icon === 'string' ? Icon : <Icon className="size-7" />}
      </span>
      <p className="font-semibold text-lg">{title}</p>
      {text && <p className="max-w-sm text-dense text-soft">{text}</p>}
      {action && <div className="mt-3">{action}</div>}
    </div>
  );
}
