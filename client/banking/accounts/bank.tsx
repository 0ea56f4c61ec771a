/*
 * Supplies the bank's mark and the screen shown while the customer is handed over to its e-KYC
 * page, with the mark drawn inside that screen.
 */
import { Landmark } from 'lucide-react';
import { ImageWithFallback } from '../../logos/Logo.tsx';
import { HandOver } from '../../paying/HandOver.tsx';

export const BUSY_NOTE = 'This can take up to 30 seconds. Please do not close or press back.';

export const BankMark = () => (
  <ImageWithFallback
    src="/brand/nsdl-bank-logo.png"
    className="h-10 w-auto"
    fallback={
      <span className="flex items-center gap-2 text-lg">
        <Landmark aria-hidden className="size-6 text-brand" />
        <b className="font-bold">NSDL</b> Payments Bank
      </span>
    }
  />
);

/**
 * The props are spread first, so the mark, title and text set here win over props of the same
 * name.
 */
export const ToBank = (props: { address: string; onClose: () => void }) => (
  <HandOver
    {...props}
    mark={<BankMark />}
    title="Opening the bank e-KYC page"
    text="Taking you to the secure page where the customer completes the e-KYC. This can take a few seconds."
  />
);
