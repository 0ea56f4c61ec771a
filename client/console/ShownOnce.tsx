/*
 * Shows labelled values in a sheet, each on a line that can be copied, with the caller's warning
 * under them. It stores nothing: the values live with the caller, and the sheet and its Done
 * button share one `onClose`.
 */
import type { ReactNode } from 'react';
import { Button } from '../kit/Button.tsx';
import { CopyLine } from '../kit/CopyLine.tsx';
import { WarningBox } from '../kit/MessageBox.tsx';
import { Sheet } from '../kit/Sheet.tsx';

interface Props {
  title: string;
  warning: string;
  /**
   * The labels serve as React keys, so no two lines may share one.
   */
  lines: [label: string, value: string][];
  onClose: () => void;
  /** What to do next. */
  children?: ReactNode;
}

/** How somebody new signs in. Nobody can read it again. */
export const ShownOnce = ({ title, warning, lines, onClose, children }: Props) => (
  <Sheet title={title} onClose={onClose}>
    <div className="grid grid-cols-1 gap-3">
      <div className="rounded-field bg-sunk py-1 pr-1 pl-4">
        {lines.map(([label, value]) => (
          <CopyLine key={label} label={label} value={value} />
        ))}
      </div>
      <WarningBox>{warning}</WarningBox>
      {children}
      <Button onClick={onClose}>Done</Button>
    </div>
  </Sheet>
);
