/*
 * Shows the wallet charges for UTI orders with their sums, and lets an admin refund one. The list
 * loads through uti_wallet_list, where a search goes over the picked days. A refund first opens a
 * dialog through the list's ask, which collects a reason, and then calls uti_wallet_refund.
 */
import { StatusPill } from '../kit/Badge.tsx';
import { counted, formatMoney } from '../kit/format.ts';
import { Who } from '../office/columns.tsx';
import { daysOf } from '../office/controls.ts';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdminEnvelope, told } from '../shell/callAdmin.ts';
import { allDays, reasonField } from './desk/asking.ts';
import { RowButtons } from './desk/OrderButtons.tsx';

/**
 * Apart from the id these are all text, so the amount is a string that is only formatted here,
 * never calculated with.
 */
type Charge = { id: number } & Record<
  'order_id' | 'username' | 'owner_name' | 'date_time' | 'amount' | 'remark' | 'status',
  string
>;

/**
 * The filter and the sums say "failed" for refunded orders, while the row itself carries the
 * status "refunded". Keep the two words apart when changing either side.
 */
const STATUSES = [
  { value: '', label: 'All' },
  { value: 'success', label: 'Charged' },
  { value: 'failed', label: 'Refunded' },
];

export default function AdminUtiWallet() {
  const list = useList({
    filters: { from: '', to: '', status: '', q: '' },
    limit: 200,
    most: 1000,
    // Reads the whole envelope, because the count and sums stand beside the results in the reply.
    async load(filter, { limit }) {
      // While there is a search text, the days from allDays are used in place of the picked ones.
      // The days filter below shows the same value.
      const asked = {
        ...daysOf(allDays(filter.q) ?? filter),
        status: filter.status,
        search_input: filter.q,
        limit,
      };
      const { results, count, sum } = await callAdminEnvelope('uti_wallet_list', {
        ...asked,
        _quiet: true,
      });
      // The casts check nothing at run time. The sums must have the keys success and failed, which
      // the totals read.
      return { rows: results as Charge[], count, sum: sum as Record<'success' | 'failed', string> };
    },
  });
  // Only prepares the dialog. Nothing is sent until it is confirmed and run is called. The dialog
  // names the order, amount and user so that the right row can be checked first.
  const refund = ({ id, order_id, amount, username }: Charge) =>
    list.ask({
      title: 'Refund this order',
      question: `${order_id} · ${formatMoney(amount)} · ${username}`,
      effect: `The agent gets ${formatMoney(amount)} back in the wallet. Commissions paid to the up-line for this order are taken back.`,
      action: 'Refund',
      danger: true,
      fields: [reasonField(80)],
      // The id is spread in last, so no typed field can replace it.
      run: (typed) => told('uti_wallet_refund', { ...typed, id }),
    });
  const { data } = list;
  // Count and totals are left out until data has arrived. A refunded row gives false in place of
  // its button, so it cannot be refunded again from this list.
  return (
    <OfficeList
      label="UTI E-Wallet"
      of={list}
      empty="No orders for this filter."
      tabs={{ key: 'status', options: STATUSES }}
      search={{ key: 'q', placeholder: 'Search user / order / remark' }}
      filters={[
        { kind: 'days', label: 'Orders of these days', shown: allDays(list.filter.q), also: { q: '' } },
      ]}
      count={data && `${counted(Number(data.count), 'order')} · UTI E-Wallet`}
      totals={
        data && [
          ['Charged', formatMoney(data.sum.success)],
          ['Refunded', formatMoney(data.sum.failed)],
        ]
      }
      columns={[
        { head: 'Date', key: 'date_time', phone: 'under' },
        { head: 'User', phone: 'head', cell: (row) => <Who name={row.owner_name} username={row.username} /> },
        { head: 'Order', key: 'order_id' },
        { head: 'Remark', key: 'remark' },
        { head: 'Amount', key: 'amount', phone: 'end' },
        {
          head: 'Status',
          phone: 'end',
          // The pill is given "failed" for a refunded order, and every other status shows as a
          // success.
          cell: ({ status }) => <StatusPill s={status === 'refunded' ? 'failed' : 'success'} />,
        },
      ]}
      actions={(row) => (
        <RowButtons busy={list.busy} of={[row.status !== 'refunded' && ['Refund', () => refund(row)]]} />
      )}
    />
  );
}
