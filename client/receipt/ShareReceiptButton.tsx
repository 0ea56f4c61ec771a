import { Share2 } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { type ResultPage, receiptFromResult } from './build.ts';
import { ReceiptPopup } from './ReceiptPopup.tsx';
import type { Receipt } from './receipt.ts';

/** Opens the receipt of what a result page shows. */
export function ShareReceiptButton(page: ResultPage) {
  const [receipt, setReceipt] = useState<Receipt | null>(null);
  return (
    <>
      <Button kind="plain" full icon={Share2} onClick={() => setReceipt(receiptFromResult(page))}>
        Share receipt
      </Button>
      {receipt && <ReceiptPopup r={receipt} onClose={() => setReceipt(null)} />}
    </>
  );
}
