// The columns that the histories are put together from.

import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { giftColumns, giftOrderPage } from '../../gifts/orders/giftColumns.tsx';
import { Badge } from '../../kit/Badge.tsx';
import { buttonLook } from '../../kit/Button.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import type { RecordColumn, Row } from '../../kit/records.ts';
import { BALANCE_COLUMNS } from '../../lists/DayHistory.tsx';
import { ViewCodeButton } from '../../recharge/result/GooglePlayCodes.tsx';
import { DisputeCell } from './DisputeCell.tsx';

export const column = (k: string, h: string, r?: (row: Row) => ReactNode): RecordColumn => ({ k, h, r });

export const DATE = column('date_time', 'Date');
export const ORDER = column('order_id', 'Order');
export const AMOUNT = column('amount', 'Amount');
export const REFERENCE = column('reference', 'Reference');
export const REMARK = column('remark', 'Remark');
export const STATUS = column('status', 'Status');
export const SETTLED = [...BALANCE_COLUMNS, STATUS];

const SMALL = buttonLook({ kind: 'plain', size: 'small' });

export const is = (row: Row, status: string) => String(row.status).toLowerCase() === status;

/** To the service's own page, where the shop goes on with what waits for it or its customer. */
export const GoOnLink = (link: { to: string; children: string }) => <Link {...link} className={SMALL} />;

function margin(row: Row) {
  const amount = Number(row.margin);
  if (!amount || !(is(row, 'success') || is(row, 'pending'))) return '—';
  return <MoneyText value={Math.abs(amount)} side={amount > 0 ? 'credit' : 'debit'} />;
}

/** A failed order has cost and earned nothing: it says why it failed and where its money is, also on its receipt. */
export const soldRow = (row: Row): Row =>
  is(row, 'failed') ? { ...row, debit_returned: row.debit_amt, margin: null, reason: row.remark } : row;

/** What recharges and bills have in common, after the columns that say what was paid. */
export const SALE = [
  ORDER,
  AMOUNT,
  column('debit_amt', 'Charged'),
  column('debit_returned', 'Returned'),
  column('reason', 'Reason'),
  column('margin', 'Your commission', margin),
  column('ref_id', 'Reference'),
  ...SETTLED,
];

export const PLAY_CODE = column(
  'gpcode',
  '',
  (row) => is(row, 'success') && row.has_code > 0 && <ViewCodeButton orderId={row.order_id} />,
);

/** Only the one who sold an order can bill or dispute it. */
export const sellersButtons = (reload: () => unknown) => [
  column(
    'inv',
    '',
    (row) =>
      is(row, 'success') && (
        <Link to={`/user/invoice/${row.id}`} className={SMALL}>
          Invoice
        </Link>
      ),
  ),
  column('dispute', '', (row) => <DisputeCell row={row} reload={reload} />),
];

export const POLICY_PAGE = column(
  'receipt',
  '',
  ({ receipt_url }) =>
    receipt_url && (
      <a href={receipt_url} target="_blank" rel="noreferrer" className={SMALL}>
        Receipt
      </a>
    ),
);

export const GIFT_COLUMNS = [
  ...giftColumns,
  ORDER,
  column(
    'gift_act',
    '',
    (row) =>
      !is(row, 'failed') && (
        <GoOnLink to={giftOrderPage(row.order_id)}>{is(row, 'success') ? 'View card' : 'Open'}</GoOnLink>
      ),
  ),
];

export const LINK_COLUMNS = [
  column('created_at', 'Created'),
  column('name', 'Store'),
  column('url', 'Link', ({ url }) => <b className="font-semibold">{url.replace(/^https?:\/\//, '')}</b>),
  column('clicks', 'Clicks', ({ clicks, today }) => `${clicks}${today > 0 ? ` (+${today} today)` : ''}`),
  column('sales', 'Sales', ({ sales, waiting, paid }) =>
    sales > 0 ? `${sales} (${waiting} waiting, ${paid} paid)` : '0',
  ),
  column('amount', 'Earned'),
  column('state', 'Link', ({ state }) =>
    state === 'active' ? <Badge tone="ok">Active</Badge> : <Badge tone="wait">Store paused</Badge>,
  ),
  column('sale_page', '', ({ sale_page }) => <GoOnLink to={sale_page}>Share again</GoOnLink>),
];
