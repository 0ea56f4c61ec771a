/*
 * Renders a round button that holds nothing but an icon, so the label has to serve as its
 * accessible name and its tooltip. Other button props are spread after type, aria-label and title
 * and can replace them, while className is merged through cx.
 */
import type { LucideIcon } from 'lucide-react';
import type { ComponentProps } from 'react';
import { CLASS } from '../frame/classes.ts';
import { cx } from './cx.ts';

/**
 * The icon is the whole content, so children are not accepted.
 */
interface Props extends Omit<ComponentProps<'button'>, 'children'> {
  icon: LucideIcon;
  /** What a screen reader says and a resting pointer shows. */
  label: string;
}

export function IconButton({ icon: Icon, label, className, ...rest }: Props) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      {...rest}
      className={cx(
        CLASS.button,
        'grid size-11 shrink-0 place-items-center rounded-full text-ink transition hover:bg-sunk disabled:text-faint',
        className,
      )}
    >
      <Icon aria-hidden className="size-5" />
    </button>
  );
}
