/*
 * Sums up a list of rows, newest first, as the balance before and after them, and can carry
 * further content below.
 */
import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatMoney } from './format.ts';
import type { Row } from './records.ts';

interface Props {
  rows: Row[];
  /**
   * Shows only beside the two balances, so it is left out when either is unknown.
   */
  note?: ReactNode;
  /** A second line about the same rows. */
  children?: ReactNode;
}

/**
 * Zero counts as present; a plain truth test would pass over an account that stands at 0.
 */
const present = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Where the balance stood before the oldest of these rows and after the newest, which comes first. */
export function BalanceStrip({ rows, note, children }: Props) {
  // Searches from the newest row down, the opening from the oldest up, so rows without a balance
  // at either end are skipped.
  const closing = rows.find((row) => present(row.closing_balance));
  const opening = rows.findLast((row) => present(row.opening_balance));
  // One balance alone is not shown, but children still are.
  const known = opening && closing;
  if (!known && !children) return null;
  return (
    <div className="grid grid-cols-1 gap-1 rounded-card bg-card px-3 py-2.5 text-sm wide:px-4 shadow-card">
      {known && (
        // biome-ignore lint/a11y/useSemanticElements: nothing here is filled in
        <div
          role="group"
          aria-label="Opening and closing balance"
          className="flex flex-wrap items-center gap-x-2"
        >
          <Side label="Opening" value={opening.opening_balance} />
          <ArrowRight aria-hidden className="size-3.5 text-faint" />
          <Side label="Closing" value={closing.closing_balance} />
          {note && <em className="text-faint wide:ml-auto">{note}</em>}
        </div>
      )}
      {children}
    </div>
  );
}

/**
 * On narrow screens the word "balance" leaves the eye but stays for screen readers.
 */
const Side = ({ label, value }: { label: string; value: unknown }) => (
  <span className="text-faint">
    {label}
    <span className="max-wide:sr-only"> balance</span>{' '}
    <b translate="no" className="figures font-semibold text-dense text-ink">
      {formatMoney(value)}
    </b>
  </span>
);
