/*
 * Describes how gift card orders look in the shared record list: their columns, their icon or
 * brand art, and the page under which a successful order is shared.
 */
import { Gift } from 'lucide-react';
import { formatMoney } from '../../kit/format.ts';
import type { RecordColumn, Row } from '../../kit/records.ts';
import type { Look } from '../../lists/recordParts.tsx';
import { BrandArt } from '../BrandArt.tsx';

/** For the rows of `gift.history`. */
export const giftColumns: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'brand', h: 'Gift card' },
  { k: 'qty', h: 'Cards' },
  { k: 'amount', h: 'Value' },
  { k: 'paid', h: 'Paid' },
  { k: 'paid_back', h: 'Returned' },
  {
    k: 'commission',
    h: 'Commission',
    // A charge is shown as a negative commission: a charge of 5 gives -5. A charge of 0 gives -0,
    // which counts as false, so the commission is shown instead. Failed orders show neither.
    r: ({ status, charge, commission }) => status !== 'failed' && formatMoney(-Number(charge) || commission),
  },
  { k: 'status', h: 'Status' },
];

/**
 * The "open" part is what the order list reads from the address, so both names must stay equal.
 */
export const giftOrderPage = (order_id: string) =>
  `/user/giftcards?tab=orders&open=${encodeURIComponent(order_id)}`;

/** What has been bought is shared on its own page, with the cards' numbers and PINs. */
export const withCardPages = (rows: Row[]): Row[] =>
  rows.map((row) => (row.status === 'success' ? { ...row, sale_page: giftOrderPage(row.order_id) } : row));

export const giftLook: Look = {
  icon: Gift,
  color: '#a21caf',
  logo: ({ brand, logo }) =>
    logo ? <BrandArt title={String(brand)} mark={String(logo)} className="" /> : null,
};
