import type { ReactNode } from 'react';

interface Props {
  label: string;
  /** Under the label: "debited from your wallet". */
  note?: ReactNode;
  /** The price, or the word that stands for it. */
  children: ReactNode;
}

/** What a service with a fixed price costs, above its button. */
export const FeeLine = ({ label, note, children }: Props) => (
  <p className="flex items-center justify-between gap-4 rounded-field bg-sunk px-3.5 py-3">
    <span className="min-w-0 font-medium">
      {label}
      {note && <span className="block font-normal text-sm text-soft">{note}</span>}
    </span>
    <b className="figures shrink-0 font-semibold text-xl">{children}</b>
  </p>
);
