import { Share2 } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { type ResultPage, receiptFromResult } from './build.ts';
import { ReceiptPopup } from './ReceiptPopup.tsx';

/** Opens the receipt of what a result page shows, also when that changes while the receipt is open. */
export function ShareReceiptButton(page: ResultPage) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button kind="plain" full icon={Share2} onClick={() => setOpen(true)}>
        Share receipt
      </Button>
      {open && <ReceiptPopup r={receiptFromResult(page)} onClose={() => setOpen(false)} />}
    </>
  );
}
