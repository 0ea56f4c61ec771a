/*
 * Shows a list of actions in a popup that Base UI opens from the caller's own button. The trigger
 * goes in through render, so it becomes the trigger itself and is not wrapped in a second button;
 * it must therefore pass on the props and ref it is given. The popup is drawn in a portal, so a
 * container of the trigger that hides its overflow does not cut it off.
 */
import { Menu as Base } from '@base-ui/react/menu';
import type { LucideIcon } from 'lucide-react';
import type { ReactElement } from 'react';
import { cx } from './cx.ts';

export interface MenuEntry {
  /**
   * Also the React key, so labels must differ within one menu.
   */
  label: string;
  icon?: LucideIcon;
  onSelect: () => void;
  /**
   * Changes the colour only: onSelect runs at once, without a question first.
   */
  danger?: boolean;
  disabled?: boolean;
}

/** More actions than fit beside each other. `trigger` is the button that opens it. */
export function Menu({ trigger, entries }: { trigger: ReactElement; entries: readonly MenuEntry[] }) {
  return (
    <Base.Root>
      <Base.Trigger render={trigger} />
      <Base.Portal>
        <Base.Positioner sideOffset={6} align="end" className="z-menu outline-none">
          <Base.Popup className="min-w-52 origin-(--transform-origin) rounded-field bg-card p-1.5 shadow-lift outline-none ring-1 ring-line transition data-ending-style:scale-97 data-starting-style:scale-97 data-ending-style:opacity-0 data-starting-style:opacity-0">
            {entries.map(({ label, icon: Icon, onSelect, danger, disabled }) => (
              <Base.Item
                key={label}
                disabled={disabled}
                onClick={onSelect}
                className={cx(
                  'flex min-h-11 cursor-default select-none items-center gap-3 rounded-small px-3 font-medium text-dense outline-none data-disabled:text-faint data-highlighted:bg-sunk',
                  danger && 'text-bad',
                )}
              >
                {Icon && <Icon aria-hidden className="size-4.5 shrink-0" />}
                {label}
              </Base.Item>
            ))}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  );
}
