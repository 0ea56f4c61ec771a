import type { BillResult } from '../../../contract/bills.ts';
import { dateText, formatMoney } from '../../kit/format.ts';

/** What the customer takes along whose bill was paid. */
export const billReceipt = (order: BillResult) => ({
  title: 'Bill payment',
  rows: [
    ['Biller', order.operator] as const,
    ['Customer', order.customer_name] as const,
    ['Account', order.account_no] as const,
    ['Order ID', order.order_id] as const,
    ['Reference', order.ref_id] as const,
    ['Date', dateText(order.date_time)] as const,
    ['Wallet balance', formatMoney(order.balance)] as const,
  ],
});
