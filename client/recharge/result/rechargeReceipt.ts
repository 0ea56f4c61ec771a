import { dateText, formatMoney } from '../../kit/format.ts';
import type { Recharged } from '../answers.ts';
import { KINDS, type Kind } from '../kinds.ts';

/** What a recharge's customer takes along. */
export const rechargeReceipt = (kind: Kind, { order }: Recharged) => ({
  title: KINDS[kind].receipt,
  rows: [
    ['Operator', order.operator] as const,
    [KINDS[kind].number, order.number] as const,
    ...(order.codes ?? []).flatMap(({ cardPin, cardNumber, validTill }) => [
      ['Code', cardPin] as const,
      ['PIN', cardNumber] as const,
      ['Valid till', dateText(validTill)] as const,
    ]),
    ['Order ID', order.order_id] as const,
    ['Reference', order.ref_id] as const,
    ['Date', dateText(order.date_time)] as const,
    ['Wallet balance', formatMoney(order.balance)] as const,
  ],
});
