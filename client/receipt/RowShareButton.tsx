import { Share2 } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { IconButton } from '../kit/IconButton.tsx';
import type { RecordColumn, Row } from '../kit/records.ts';
import { receiptFromRow } from './build.ts';
import { ReceiptPopup } from './ReceiptPopup.tsx';
import type { Receipt } from './receipt.ts';

interface Props {
  row: Row;
  cols: RecordColumn[];
  /** False leaves the icon alone, for tables. */
  label?: boolean;
}

/** Opens the receipt of one row of a list. */
export function RowShareButton({ row, cols, label = true }: Props) {
  const [receipt, setReceipt] = useState<Receipt | null>(null);
  const open = () => setReceipt(receiptFromRow(row, cols));
  return (
    <>
      {label ? (
        <Button kind="plain" size="small" icon={Share2} aria-label="Share receipt" onClick={open}>
          Share
        </Button>
      ) : (
        <IconButton icon={Share2} label="Share receipt" onClick={open} />
      )}
      {receipt && <ReceiptPopup r={receipt} onClose={() => setReceipt(null)} />}
    </>
  );
}
