/*
 * Shows a strip of tabs, or of chips, and the panel of the chosen one. The parent holds the
 * choice: clicks and keys both report through `onChange`, and the new `value` then marks the tab
 * and scrolls it to the middle. Every element's id is built from one `useId` prefix, which the
 * scrolling, the keyboard and the panel's label rely on.
 */
import { type KeyboardEvent, type ReactNode, useEffect, useId } from 'react';
import { CLASS } from '../frame/classes.ts';
import { chipLook } from './Chips.tsx';
import { cx } from './cx.ts';

interface Props<T extends string> {
  label: string;
  /** A count of null is not known yet: it keeps the room of one figure. */
  tabs: readonly { value: T; label: ReactNode; count?: number | null }[];
  value: T;
  onChange: (value: T) => void;
  /** Chips, where there are many. */
  chips?: boolean;
  /** What the chosen tab shows. */
  children?: ReactNode;
}

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowLeft: -1 };

export function Tabs<T extends string>({ label, tabs, value, onChange, chips, children }: Props<T>) {
  const id = useId();

  // Only sideways: the page stays where it is.
  useEffect(() => {
    // Ids are built from the values, so the values must differ within a strip.
    const tab = document.getElementById(`${id}-${value}`);
    const strip = tab?.parentElement;
    if (!tab || !strip) return;
    const middle = ({ left, width }: DOMRect) => left + width / 2;
    // A tab whose middle is at 350 in a strip whose middle is at 200 scrolls it by 150. The
    // browser stops at the strip's ends, so the outer tabs stay off centre.
    strip.scrollLeft += middle(tab.getBoundingClientRect()) - middle(strip.getBoundingClientRect());
  }, [id, value]);

  function move(event: KeyboardEvent) {
    const at = tabs.findIndex((tab) => tab.value === value);
    const ends: Record<string, number> = { Home: 0, End: tabs.length - 1 };
    // `??` rather than `||`, because Home gives 0. Other keys give undefined and keep their usual
    // effect.
    const next = ends[event.key] ?? (event.key in STEPS ? at + STEPS[event.key]! : undefined);
    if (next === undefined) return;
    event.preventDefault();
    // Adding the length before the remainder lets the arrows go round: of three tabs, left from
    // the first gives (-1 + 3) % 3 = 2, and right from the last gives (3 + 3) % 3 = 0.
    const tab = tabs[(next + tabs.length) % tabs.length]!;
    onChange(tab.value);
    document.getElementById(`${id}-${tab.value}`)?.focus();
  }

  return (
    <>
      <div
        role="tablist"
        aria-label={label}
        onKeyDown={move}
        className={cx(
          CLASS.tabs,
          'scroll-strip flex',
          chips
            ? '-mx-4 gap-2 px-4 py-1.5 wide:-mx-1 wide:flex-wrap wide:px-1'
            : 'gap-1 rounded-field bg-sunk p-1',
        )}
      >
        {tabs.map((tab) => {
          // Only the chosen tab is a stop for the Tab key; the others are reached with the arrows,
          // which is why `move` shifts the focus along with the choice.
          const selected = tab.value === value;
          return (
            <button
              key={tab.value}
              id={`${id}-${tab.value}`}
              type="button"
              role="tab"
              aria-selected={selected}
              aria-controls={children ? `${id}-panel` : undefined}
              tabIndex={selected ? 0 : -1}
              onClick={() => onChange(tab.value)}
              className={
                chips
                  ? chipLook(selected)
                  : cx(
                      'relative min-h-11 flex-1 select-none whitespace-nowrap rounded-[9px] px-4 font-medium text-dense transition',
                      selected
                        ? 'bg-card font-semibold text-ink shadow-card dark:bg-brand-tint dark:text-brand dark:ring-1 dark:ring-brand'
                        : 'text-soft hover:text-ink',
                    )
              }
            >
              {tab.label}
              {tab.count !== undefined && (
                <span className={`font-normal tabular-nums ${chips ? 'opacity-70' : 'text-faint'}`}>
                  {' '}
                  {tab.count ?? '\u2007'}
                </span>
              )}
            </button>
          );
        })}
      </div>
      {children && (
        <div role="tabpanel" id={`${id}-panel`} aria-labelledby={`${id}-${value}`}>
          {children}
        </div>
      )}
    </>
  );
}
