import type { ReactNode } from 'react';
import { Outcome } from '../kit/Outcome.tsx';
import { PinField } from '../kit/PinField.tsx';
import type { usePinSave } from './usePinSave.ts';

/** The foot of a form: the PIN, the buttons that need it, and how it went. */
export const SaveBar = ({ of, children }: { of: ReturnType<typeof usePinSave>; children: ReactNode }) => (
  <div className="col-span-full grid grid-cols-1 gap-3">
    <div className="flex flex-wrap items-end gap-2 [&>button]:min-h-12">
      <div className="w-32">
        <PinField label="Transaction PIN" {...of.field} />
      </div>
      {children}
    </div>
    <Outcome err={of.err} ok={of.ok} />
  </div>
);
