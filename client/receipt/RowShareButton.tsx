/*
 * Puts a share button, or a bare icon, on a list row and opens that row's receipt in a popup. Both
 * forms carry the same accessible name and set the same state.
 */
import { Share2 } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { IconButton } from '../kit/IconButton.tsx';
import type { RecordColumn, Row } from '../kit/records.ts';
import { receiptFromRow } from './build.ts';
import { ReceiptPopup } from './ReceiptPopup.tsx';

interface Props {
  row: Row;
  cols: RecordColumn[];
  /** False leaves the icon alone, for tables. */
  label?: boolean;
}

/** Opens the receipt of one row of a list. */
export function RowShareButton({ row, cols, label = true }: Props) {
  const [shown, setShown] = useState(false);
  const open = () => setShown(true);
  // `receiptFromRow` runs only while the popup is shown, so a long list builds no receipts for
  // rows nobody opens.
  return (
    <>
      {label ? (
        <Button kind="plain" size="small" icon={Share2} aria-label="Share receipt" onClick={open}>
          Share
        </Button>
      ) : (
        <IconButton icon={Share2} label="Share receipt" onClick={open} />
      )}
      {shown && <ReceiptPopup r={receiptFromRow(row, cols)} onClose={() => setShown(false)} />}
    </>
  );
}
