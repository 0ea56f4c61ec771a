/*
 * Renders one fold: a heading button and, while isOpen is true, its children below. The open state
 * belongs to the parent, which onFlip asks to change it; only the scroll correction around that
 * change is done here. Closed children are not mounted, so a panel's local state is lost when its
 * fold closes.
 */
import { ChevronDown } from 'lucide-react';
import { type MouseEvent, type ReactNode, useId, useRef } from 'react';
import { flushSync } from 'react-dom';
import { scrollBehavior } from '../../frame/motion.ts';
import { cx } from '../../kit/cx.ts';
import { IconTile } from '../../kit/Icon.tsx';
import type { Section } from './section.ts';

interface Props extends Omit<Section, 'Panel'> {
  isOpen: boolean;
  onFlip: () => void;
  children: ReactNode;
}

/** A row of the list that unfolds and closes the others. */
export function ProfileSection({ icon, color, title, note, isOpen, onFlip, children }: Props) {
  const id = useId();
  const section = useRef<HTMLElement>(null);

  /** The row stays under the finger, although a section above it closes; then what it opened comes into view. */
  function flip({ currentTarget: row }: MouseEvent) {
    const before = row.getBoundingClientRect().top;
    // flushSync commits the new layout before the next line measures it; with an ordinary batched
    // update the row would seem not to have moved.
    flushSync(onFlip);
    // If a 300 px panel above closes, a row at 500 lands at 200, and 200 - 500 = -300 scrolls it
    // back to 500.
    window.scrollBy({ top: row.getBoundingClientRect().top - before, behavior: 'instant' });
    // isOpen still holds the value from before the click, so false means that this click opened
    // the fold.
    if (!isOpen) section.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }
  return (
    <section ref={section} className="scroll-mt-4 scroll-mb-24 border-line border-b last:border-0">
      <h2>
        <button
          type="button"
          aria-expanded={isOpen}
          aria-controls={id}
          onClick={flip}
          className="flex min-h-16 w-full items-center gap-3 py-2.5 text-left"
        >
          <IconTile icon={icon} color={color} size={40} />
          <span className="min-w-0 flex-1">
            <span className="block font-medium">{title}</span>
            <span className="block text-faint text-sm">{note}</span>
          </span>
          <ChevronDown
            aria-hidden
            className={cx('size-5 shrink-0 text-faint transition-transform', isOpen && 'rotate-180')}
          />
        </button>
      </h2>
      {isOpen && (
        <div id={id} className="grid animate-rise grid-cols-1 gap-4 pt-1 pb-5 wide:pl-13">
          {children}
        </div>
      )}
    </section>
  );
}
