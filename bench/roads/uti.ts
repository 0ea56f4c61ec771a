// PAN 2.0 and tokens. Their providers never hear our id of an order, so a sale is known by what was bought.

import { read_record, text_in } from '../../service/frame/json.ts';
import { PAN2 } from '../../service/uti/pan2/orders.ts';
import { COUPONS } from '../../service/uti/tokens/orders.ts';
import { PAN2_FORM } from '../../test/uti.ts';
import { column, orders_of, type Roads, sales_of } from './road.ts';

/**
 * The number lies inside the JSON of request_log, so SQL has to take it out. audit() selects it
 * twice: as the key that pairs an order with its sale, and as the customer.
 */
const AADHAAR = "JSON_VALUE(request_log, '$.aadhaar_number')";

export const uti: Roads = ({ buy, office, outside, told }) => [
  {
    name: 'PAN 2.0',
    async drive({ shop, taps, mobile }) {
      // The number grows out of the mobile, so another mobile means another key for audit():
      // 6000000001 becomes 576000000001.
      const form = { ...PAN2_FORM, mobile, aadhaar_number: `57${mobile}` };
      const { order_id, state } = await buy(taps, shop, 'utipan', 'submit', form);
      // Here "success" only says that the form was accepted: UTI may still reject it.
      if (state === 'success') told.set(order_id, 'pending');
    },
    async audit() {
      const applications = outside.book<Array<{ order_id: string; fails: boolean }>>('rechpay-pan2');
      // Applications marked as failing are left out. A sale whose answer names one of them, or no
      // id at all, therefore counts as failed although its form was sent.
      const made = new Set(column(applications.filter(({ fails }) => !fails)));
      return {
        orders: await orders_of(PAN2, `${AADHAAR} AS \`key\`, ${AADHAAR} AS customer`),
        sales: sales_of(outside.seen(/^rechpay\/api\/pancard$/), ({ fields, answer }) => ({
          key: text_in(read_record(fields.form_data ?? ''), 'aadhaar_number'),
          state: made.has(text_in(read_record(answer), 'results.order_id')) ? 'success' : 'failed',
        })),
        listed: column((await office('pending_services')).uti),
      };
    },
  },
  {
    name: 'tokens',
    // audit() has no key for a purchase but its quantity and vle_id, as in "3 for PANM-RT1000001",
    // so two purchases of one shop with the same ending share a key.
    drive: ({ shop, taps, mobile, ending }) =>
      buy(taps, shop, 'tokens', 'purchase', {
        psanew_vle_id: `PANM-${shop.username}`,
        qty: ending,
        attempt: mobile,
      }),
    async audit() {
      // The book maps ids to states. Anything but APPROVED is a failed sale, and so is an id that
      // the book does not hold.
      const { orders } = outside.book<{ orders: Record<string, string> }>('panmitra');
      return {
        orders: await orders_of(COUPONS, "CONCAT(qty, ' for ', vle_id) AS `key`"),
        sales: sales_of(outside.seen(/^panmitra\/.*coupon_req$/), ({ fields: { qty, vle_id }, answer }) => ({
          key: `${qty} for ${vle_id}`,
          state: orders[text_in(read_record(answer), 'order_id')] === 'APPROVED' ? 'success' : 'failed',
        })),
        listed: column((await office('pending_services')).tokens),
      };
    },
  },
];
