/*
 * Draws rounded filter buttons and the strip that holds them. Which chip is selected is up to the
 * caller; a chip only shows it, by its colours and to a screen reader through `aria-pressed`.
 */
import type { ReactNode } from 'react';
import { CLASS } from '../frame/classes.ts';
import { cx } from './cx.ts';

/**
 * Both looks share the first line of classes, so a chip keeps its height and padding when it is
 * selected and only the colours change.
 */
export const chipLook = (selected: boolean) =>
  cx(
    'reach inline-flex min-h-9 shrink-0 select-none items-center gap-1.5 whitespace-nowrap rounded-full px-3 font-medium wide:px-4 text-dense transition',
    selected
      ? 'bg-ink text-card'
      : 'bg-card text-ink shadow-card ring-1 ring-line ring-inset hover:ring-edge',
  );

/** A row that scrolls sideways where it does not fit. With `many`, wide screens show them all. */
export function Chips({ label, many, children }: { label: string; many?: boolean; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot scroll sideways
    <div
      role="group"
      aria-label={label}
      className={cx('scroll-strip -mx-1 flex gap-1 px-1 py-1.5 wide:gap-2', many && 'wide:flex-wrap')}
    >
      {children}
    </div>
  );
}

interface Props {
  selected: boolean;
  onClick: () => void;
  /**
   * Zero is shown too: only a count left undefined draws nothing.
   */
  count?: number;
  children: ReactNode;
}

export function Chip({ selected, onClick, count, children }: Props) {
  return (
    <button
      type="button"
      aria-pressed={selected}
      onClick={onClick}
      className={cx(CLASS.button, chipLook(selected))}
    >
      {children}
      {count !== undefined && <span className="tabular-nums opacity-70">{count}</span>}
    </button>
  );
}
