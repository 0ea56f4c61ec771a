import { page } from '../kit/page.tsx';
import { Sheet } from '../kit/Sheet.tsx';
import type { Receipt } from './receipt.ts';

// The sheet rises at once; what it shows, shares and prints comes after it.
const ReceiptView = page<{ r: Receipt }>(() => import('./ReceiptView.tsx'));

export const ReceiptPopup = ({ r, onClose }: { r: Receipt; onClose: () => void }) => (
  <Sheet title="Receipt" onClose={onClose}>
    <ReceiptView r={r} />
  </Sheet>
);
