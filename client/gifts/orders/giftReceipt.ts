import type { GiftOrderView } from '../../../contract/gifts.ts';
import { dateText, formatMoney } from '../../kit/format.ts';

/** What the customer takes along: his cards. */
export const giftReceipt = ({ brand, face, order_id, cards = [] }: GiftOrderView) => ({
  title: `${brand} gift card`,
  rows: [
    ['Value', formatMoney(face)] as const,
    ...cards.flatMap(({ cardNumber, cardPin, validTill }) => [
      ['Card number', cardNumber] as const,
      ['PIN', cardPin] as const,
      ['Valid till', dateText(validTill)] as const,
    ]),
    ['Order', order_id] as const,
  ],
});
