/*
 * Shows a button for each entry of a fixed set of receipts and opens the chosen one in the same
 * `ReceiptPopup` that real rows and results use. The entries differ in status, sign, length and
 * script, so each exercises another branch of the ticket and the picture.
 */
import { useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { ReceiptPopup } from './ReceiptPopup.tsx';
import type { Receipt } from './receipt.ts';

/**
 * Fills in what an entry leaves out. `rest` is spread last and so wins: Waiting keeps the amount
 * ₹299.00 and the empty `svc`, while 'Money in' replaces the status with an empty one.
 */
const sample = (title: string, rest: Partial<Receipt>): Receipt => ({
  title,
  status: 'success',
  amount: '₹299.00',
  sign: '',
  rows: [],
  svc: '',
  ...rest,
});

/** One receipt of each tone, with long words, another script and figures that only the seller may see. */
const SAMPLES: Record<string, Receipt> = {
  Paid: sample('jio_prepaid', {
    amount: '₹1,250.00',
    rows: [
      ['Date', '05 Jan 2026, 15:04'],
      ['Mobile number', '98765 43210'],
      ['Customer', 'রাহুল চট্টোপাধ্যায়'],
      ['Order ID', '250105150405A1B2C3'],
      ['Reference', 'BR00091827364554637281900000ABCDEFGHIJ'],
      ['Your commission', '₹31.25'],
      ['Wallet balance', '₹12,188.97'],
    ],
    id: '250105150405A1B2C3',
    svc: '/operators/jio.png',
  }),
  Failed: sample('West Bengal State Electricity Distribution Company Limited', {
    status: 'FAILED',
    rows: [['Consumer ID', '1029384756']],
    svc: '/operators/biller.png',
  }),
  Waiting: sample('DTH recharge', { status: 'pending', rows: [['Customer ID', '3029384756']] }),
  'Money in': sample('razorpay', {
    status: '',
    sign: '+',
    rows: [['Closing balance', '₹12,480.50']],
    id: 'ADD 12/34',
  }),
};

/** Buttons that open receipts of every kind. */
export default function ReceiptSamples() {
  // Holds the receipt itself and not its name; null means that no popup is open.
  const [open, setOpen] = useState<Receipt | null>(null);
  return (
    <div className="flex flex-wrap gap-2">
      {Object.entries(SAMPLES).map(([name, receipt]) => (
        <Button key={name} kind="plain" onClick={() => setOpen(receipt)}>
          {name}
        </Button>
      ))}
      {open && <ReceiptPopup r={open} onClose={() => setOpen(null)} />}
    </div>
  );
}
