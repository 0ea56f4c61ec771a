/*
 * Holds the refund policy in the shape that Policy asks for, as data without logic. Policy is
 * imported as a type only, so nothing of it remains at run time, while PRODUCT and COMPANY are
 * real values, read once when the module loads. The periods and conditions stand only in
 * sentences: no code here reads them, so changing one changes what is promised and not, by itself,
 * what the platform does.
 */
import { PRODUCT } from '../../frame/product.ts';
import { COMPANY } from '../site-content.ts';
import type { Policy } from './policy.ts';

/**
 * The title and the shorter crumb are separate strings, so a rename touches both. In each section
 * the first string is the heading: "Failed recharge or transaction" gets the id
 * `failed-recharge-or-transaction`, and the two strings after it are its paragraphs. The
 * definitions are a template string because they name COMPANY and PRODUCT; the double quotes
 * inside need no escaping there.
 */
export const refund: Policy = {
  title: 'Return & Refund Policy',
  crumb: 'Refund Policy',
  icon: 'wallet',
  sub: `When and how money comes back to you on ${PRODUCT}.`,
  sections: [
    [
      'Failed recharge or transaction',
      'When a recharge, bill payment or other transaction fails, its full amount returns to your wallet automatically. This usually happens at once, and within 24 hours at most. You need not ask for it; the refund stands in your wallet ledger.',
      'While an order is pending, we follow it up with the operator or provider. Its result is then either a success or a refund to your wallet. If an order shows success but the service was not received, raise a dispute from your history and we will check it with the provider.',
    ],
    [
      'Interpretation and definitions',
      `In this policy "we" and "the company" mean ${COMPANY}; "service" means the website and the app ${PRODUCT}; "order" means a request by you to buy something from us; "goods" means the physical items offered on the service; and "you" means the person, or the firm for which he acts, who uses the service.`,
    ],
    [
      'Cancelling an order',
      'You may cancel an order for goods within 14 days without giving a reason, by telling us clearly through the contact page. We return the amount within 14 days from the day on which we receive the goods back, by the payment method that you used for the order, and charge no fee for it.',
    ],
    [
      'Conditions for returns',
      'Goods can be returned when they were bought in the last 7 days and are unused, complete and in their original packing. Please send them with the receipt; the cost and risk of sending them back are yours, unless we delivered the wrong or a damaged item.',
      'Goods made to your wishes, goods that perish quickly or whose date has expired, and digital services that have been delivered, such as successful recharges, bill payments, PAN applications, coupons and gift cards, cannot be returned. Only goods bought at the regular price can be refunded; items on sale cannot, except where the law gives you that right.',
    ],
    [
      'Gift items',
      'When goods were marked as a gift and sent directly to you, you receive a credit for the value of your return. When they were not marked as a gift, or the giver had them sent to himself first, the refund goes to the giver.',
    ],
    [
      'Contact us',
      'If a refund has not arrived in time, or you have a question about a return, reach us through the contact page and give the reference number of the order.',
    ],
  ],
};
