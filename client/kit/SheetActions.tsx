import type { ReactNode } from 'react';
import { Button } from './Button.tsx';
import { cx } from './cx.ts';

interface Props {
  /** Nobody leaves while the action runs. */
  busy: boolean;
  onClose: () => void;
  leave?: string;
  className?: string;
  /** The button that the dialog is there for. */
  children: ReactNode;
}

/** The foot of a dialog: its action, and the way out. */
export const SheetActions = ({ busy, onClose, leave = 'Cancel', className, children }: Props) => (
  <div className={cx('grid gap-2 wide:flex wide:flex-row-reverse', className)}>
    {children}
    <Button kind="quiet" disabled={busy} onClick={onClose}>
      {leave}
    </Button>
  </div>
);
