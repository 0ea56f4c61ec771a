/*
 * Describes how a biller's row is drawn in the office table: its names, category, fetch rule, both
 * rates and its state. The cells are pure functions of the row, and both rate columns share
 * `rateWords` but choose their own words for a missing rate.
 */
import type { Biller } from '../../../contract/biller-desk.ts';
import { Badge } from '../../kit/Badge.tsx';
import type { Column } from '../../office/columns.tsx';

/**
 * An empty result tells the caller to show its own placeholder. `Number` drops trailing zeros, so
 * '2.500' of type percent reads "2.5%"; a rate of '0' reads "0%" and therefore counts as set.
 */
function rateWords(type: string, rate: string | null): string {
  if (rate === null) return '';
  if (type === 'percent') return `${Number(rate)}%`;
  return type === 'flat' ? `${Number(rate)} ₹` : '';
}

export const OnOff = ({ on }: { on: number }) => <Badge tone={on ? 'ok' : 'none'}>{on ? 'ON' : 'off'}</Badge>;

export const BILLER_COLUMNS: Column<Biller>[] = [
  {
    head: 'Biller',
    fills: true,
    phone: 'head',
    // The office's own label wins over the provider's name; an empty label falls back to it.
    cell: ({ label, name, op_id, link_operator, in_sheet }) => (
      <span className={in_sheet ? undefined : 'text-faint'}>
        <span className="wrap-anywhere block whitespace-normal font-medium">{label || name}</span>
        <span className="block truncate font-normal text-faint text-sm">
          OpId {op_id}
          {link_operator && ` · linked ${link_operator}`}
        </span>
      </span>
    ),
  },
  { head: 'Category', key: 'category', phone: 'under' },
  {
    head: 'Fetch / amount',
    cell: ({ fetch_req, exactness }) => (
      <>
        {fetch_req.replaceAll('_', ' ') || '-'}
        <span className="block text-faint text-sm">{exactness}</span>
      </>
    ),
  },
  {
    head: 'Commission',
    cell: (row) => rateWords(row.comm_type, row.comm_rate) || <span className="text-faint">not set</span>,
  },
  { head: 'Customer pays extra', cell: (row) => rateWords(row.cust_type, row.cust_rate) || '-' },
  {
    head: 'State',
    phone: 'end',
    // The badges are independent, so one biller can carry all three. The comparison `> 0` also
    // keeps React from printing a bare 0.
    cell: ({ active, needs_review, in_sheet }) => (
      <span className="inline-flex flex-wrap gap-1">
        <OnOff on={active} />
        {needs_review > 0 && <Badge tone="wait">review</Badge>}
        {!in_sheet && <Badge>not in sheet</Badge>}
      </span>
    ),
  },
];
