/*
 * Turns a sale into what the office sees: a state badge, a short note, table cells, a panel of
 * facts and a CSV text. The columns and the facts share small helpers, so a missing amount or
 * customer looks the same in both. The CSV goes its own way and takes most values as they are, not
 * formatted for reading.
 */
import { csvText } from '../../../contract/csv.ts';
import { WAITING_STATUSES } from '../../../contract/shop.ts';
import type { DeskSale } from '../../../contract/shop-desk.ts';
import { Badge } from '../../kit/Badge.tsx';
import { dotted } from '../../kit/dotted.ts';
import { Facts } from '../../kit/Facts.tsx';
import { dateText, formatMoney } from '../../kit/format.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { type Column, Who } from '../../office/columns.tsx';
import { StoreName } from './StoreName.tsx';

/**
 * The order of the tests matters: credited goes before status, so a paid sale still reads as paid
 * when its status is 'rejected'. Whatever passes all the tests counts as confirmed.
 */
export function SaleState({ credited, status, share }: DeskSale) {
  if (credited === 1) return <Badge tone="ok">Paid {formatMoney(share)}</Badge>;
  if (credited === 2) return <Badge>Not paid (skipped or too small)</Badge>;
  if (status === 'rejected') return <Badge tone="bad">Rejected by the store</Badge>;
  if (WAITING_STATUSES.includes(status)) return <Badge tone="wait">Waiting for the store</Badge>;
  return <Badge tone="brand">Confirmed, not paid yet</Badge>;
}

/**
 * A sale without an order reference is named by its id, as in the questions of SalesTab.
 */
export const saleNote = ({ txn_date, order_ref, id }: DeskSale) =>
  dotted(dateText(txn_date), order_ref || `sale ${id}`);

/**
 * Null shows a dash, while a real zero is still formatted as money.
 */
const amount = (value: string | null) => (value === null ? '—' : formatMoney(value));

const customer = ({ username, owner_name }: DeskSale) =>
  username ? (
    <Who name={owner_name} username={username} />
  ) : (
    <span className="font-medium text-wait">No customer</span>
  );

export const SALE_COLUMNS: Column<DeskSale>[] = [
  {
    head: 'Sale',
    fills: true,
    phone: 'head',
    cell: (sale) => <StoreName store={{ name: sale.campaign_name }} note={saleNote(sale)} />,
  },
  { head: 'Customer', phone: 'under', minor: true, cell: customer },
  { head: 'Order', figures: true, minor: true, cell: (sale) => amount(sale.sale_amount) },
  { head: 'Commission', figures: true, minor: true, phone: 'end', cell: (sale) => amount(sale.commission) },
  { head: 'State', phone: 'end', cell: SaleState },
];

/**
 * The share is a text such as "60.00" and shows as 60%. The warning hangs on username, the same
 * test that makes customer say there is none.
 */
export const SaleFacts = (sale: DeskSale) => (
  <div className="grid grid-cols-1 gap-2 text-dense">
    <Facts
      rows={[
        ['Order', amount(sale.sale_amount)],
        ['Commission', amount(sale.commission)],
        ['Customer', customer(sale)],
        ['Share', sale.user_pct && `${Number(sale.user_pct)}%`],
        ['Team', sale.team.map(({ username, amount }) => `${username} ${formatMoney(amount)}`).join(', ')],
        ['The network says', sale.status.replaceAll('_', ' ')],
      ]}
    />
    {!sale.username && (
      <WarningBox>
        No customer (sub id: {sale.sub_id || 'none'}). The visit may have been opened outside the app.
      </WarningBox>
    )}
  </div>
);

/**
 * For Paid, credited is the index into the words: 0 gives no, 1 yes and 2 skipped.
 */
export const salesFile = (sales: readonly DeskSale[]) =>
  csvText(sales, [
    ['Sale id', (sale) => sale.id],
    ['Date', (sale) => sale.txn_date],
    ['Shop', (sale) => sale.campaign_name],
    ['Status', (sale) => sale.status],
    ['Order value', (sale) => sale.sale_amount],
    ['Commission', (sale) => sale.commission],
    ['Customer', (sale) => sale.username],
    ['Share %', (sale) => sale.user_pct],
    ['Cashback', (sale) => sale.share],
    ['Paid', (sale) => ['no', 'yes', 'skipped'][sale.credited]],
    ['Order ref', (sale) => sale.order_ref],
  ]);
