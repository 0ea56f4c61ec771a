/*
 * Shows a modal dialog that slides up from the bottom edge on narrow screens and is centred on
 * wide ones. The parent owns `open`; the close button, a dismissal by the dialog and the drag hook
 * all lead to `onClose`. One ref to the popup serves both ends of the focus: where it goes on
 * opening and, through `useWayBack`, where it returns on closing. `SecondTap` is placed after the
 * popup so that it lies over it.
 */
import { Dialog } from '@base-ui/react/dialog';
import { X } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { CLASS } from '../frame/classes.ts';
import { cx } from './cx.ts';
import { firstField } from './focusFirstField.ts';
import { IconButton } from './IconButton.tsx';
import { SecondTap } from './SecondTap.tsx';
import { useDragDown } from './useDragDown.ts';
import { useNarrow } from './useMedia.ts';
import { useWayBack } from './useWayBack.ts';

interface Props {
  open?: boolean;
  /**
   * Only asks for closing: the sheet stays until the parent sets `open` to false or stops
   * rendering it.
   */
  onClose: () => void;
  title?: ReactNode;
  /** Under the title. */
  note?: ReactNode;
  /** Before the title. */
  icon?: ReactNode;
  /** The name of a sheet without a title. */
  label?: string;
  children: ReactNode;
  /** Stays in view while the content scrolls: the button with the amount on it. */
  footer?: ReactNode;
  /** For tables and long forms. */
  broad?: boolean;
}

/** Rises from below on phones and stands in the middle on wide screens. */
export function Sheet({ open = true, onClose, title, note, icon, label, children, footer, broad }: Props) {
  // The hook runs at each render, as hooks must, but its result reaches the header only on narrow
  // screens. The header, not the content, takes the drag, so the content can still scroll.
  const drag = useDragDown(onClose);
  const fromBelow = useNarrow();
  const popup = useRef<HTMLDivElement>(null);
  const wayBack = useWayBack(popup, open);
  // Only a change to closed is passed on. On opening, focus that is already inside the popup stays
  // there; otherwise the first field gets it, and where `firstField` finds none, as on a phone,
  // `true` leaves the choice to the dialog. The room for the phone's bottom edge is kept by the
  // footer, or by the content when there is no footer.
  return (
    <Dialog.Root open={open} onOpenChange={(next) => next || onClose()}>
      <Dialog.Portal>
        <Dialog.Backdrop
          forceRender
          className={cx(
            CLASS.sheetBackdrop,
            'fixed inset-0 z-sheet bg-veil transition-opacity data-ending-style:opacity-0 starting:opacity-0',
          )}
        />
        <Dialog.Popup
          ref={popup}
          initialFocus={() =>
            !popup.current?.contains(document.activeElement) && (firstField(popup.current) ?? true)
          }
          finalFocus={wayBack}
          aria-label={title ? undefined : label}
          className={cx(
            CLASS.modal,
            'fixed inset-x-0 bottom-0 z-sheet flex max-h-[92dvh] flex-col overflow-clip rounded-t-sheet bg-card shadow-lift outline-none transition duration-220',
            'data-ending-style:translate-y-full starting:translate-y-full',
            'wide:inset-x-auto wide:top-1/2 wide:bottom-auto wide:left-1/2 wide:-translate-x-1/2 wide:-translate-y-1/2 wide:rounded-sheet',
            'wide:data-ending-style:-translate-y-[calc(50%-12px)] wide:starting:-translate-y-[calc(50%-12px)] wide:data-ending-style:opacity-0 wide:starting:opacity-0',
            broad ? 'wide:w-[min(860px,calc(100vw-48px))]' : 'wide:w-[460px]',
          )}
        >
          <header
            {...(fromBelow && drag)}
            className="relative flex touch-none items-center gap-3 px-5 pt-6 pb-3 wide:touch-auto wide:pt-5"
          >
            <span
              aria-hidden
              className="absolute inset-x-0 top-2.5 mx-auto h-1.5 w-10 rounded-full bg-line wide:hidden"
            />
            {icon}
            <div className="min-w-0 flex-1">
              {title && <Dialog.Title className="font-semibold text-xl">{title}</Dialog.Title>}
              {note && <Dialog.Description className="text-dense text-soft">{note}</Dialog.Description>}
            </div>
            <Dialog.Close render={<IconButton icon={X} label="Close" className="bg-sunk" />} />
          </header>
          <div
            className={cx(
              'min-h-0 flex-1 overflow-y-auto overscroll-contain px-5 pt-1',
              footer ? 'pb-4' : 'pb-[calc(20px+env(safe-area-inset-bottom))]',
            )}
          >
            {children}
          </div>
          {footer && (
            <footer className="border-line border-t px-5 pt-3 pb-[calc(16px+env(safe-area-inset-bottom))]">
              {footer}
            </footer>
          )}
        </Dialog.Popup>
        <SecondTap />
      </Dialog.Portal>
    </Dialog.Root>
  );
}
