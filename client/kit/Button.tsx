import type { LucideIcon } from 'lucide-react';
import type { ComponentProps } from 'react';
import { CLASS } from '../frame/classes.ts';
import { cx } from './cx.ts';
import { Spinner } from './Spinner.tsx';

const KINDS = {
  /** The thing the person came to do: one on a screen. */
  main: 'bg-brand text-on-brand hover:bg-brand-deep active:bg-brand-deep',
  /** Everything beside it. */
  plain: 'border border-line bg-card text-ink hover:border-edge',
  /** Named in full, with a sentence beside it that says what happens to whose money. */
  danger: 'border border-line bg-card text-bad hover:border-bad',
  /** Its confirmation, once somebody has read that sentence. */
  grave: 'bg-bad text-card',
  quiet: 'text-soft hover:bg-sunk hover:text-ink',
} as const;

const SIZES = {
  large: 'min-h-13 px-6 text-lg',
  normal: 'min-h-11 px-4 text-base',
  /** For dense desks; a finger still finds 44 px. */
  small: 'reach min-h-9 px-3 text-dense',
} as const;

interface Look {
  kind?: keyof typeof KINDS;
  size?: keyof typeof SIZES;
  /** Takes the whole width. */
  full?: boolean;
}

/** The classes of a button, for links that look like one. */
export const buttonLook = ({ kind = 'main', size = 'normal', full }: Look = {}) =>
  cx(
    CLASS.button,
    'inline-flex select-none items-center justify-center gap-2 rounded-field text-center font-semibold transition',
    'disabled:border-transparent disabled:bg-sunk disabled:text-soft',
    KINDS[kind],
    SIZES[size],
    full && 'w-full',
  );

interface Props extends Look, ComponentProps<'button'> {
  icon?: LucideIcon;
  /** Keeps its width, shows that it works and takes no second tap. */
  busy?: boolean;
}

export function Button({
  kind,
  size,
  full,
  icon: Icon,
  busy = false,
  className,
  onClick,
  children,
  ...rest
}: Props) {
  return (
    <button
      type="button"
      {...rest}
      // Disabling it would throw the keyboard's focus back to the top of the page.
      aria-disabled={busy || undefined}
      aria-busy={busy || undefined}
      onClick={busy ? (event) => event.preventDefault() : onClick}
      className={cx(buttonLook({ kind, size, full }), className)}
    >
      {busy ? <Spinner /> : Icon && <Icon aria-hidden className="size-[1.25em] shrink-0" />}
      {children}
    </button>
  );
}
