/*
 * Sells a PAN search by name, Aadhaar number and birth date, and words its stored result for later
 * questions. `partner_find_pan` brings the parameters into one form and gives `place_order` two
 * steps: `check`, which refuses bad input and finds the price, and `sell`, which searches at that
 * price. A search that is still pending after `sell` is told later through `FIND_PAN`.
 */
import { rupees } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { is_day, today } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { SEARCHES, type Search } from '../../pan/find/orders.ts';
import { find_pan, find_price } from '../../pan/find/search.ts';
import { require_rechpay } from '../../pan/rechpay.ts';
import { name_param, place_order } from '../orders/place.ts';
import type { Service } from '../orders/service.ts';
import { type Reply, reply } from '../reply.ts';

const WAIT = 'Request accepted. Please wait.';

/** Only its job asks the provider about a search. */
export const FIND_PAN: Service<Search> = {
  name: 'findpan',
  kind: SEARCHES,
  prefix: 'PFAPI',
  // While the search is pending the partner reads the fixed `WAIT` text, not the row's remark.
  // `pan_no` is present only with success.
  tell: (row, word, orderid) =>
    reply(word, word === 'Pending' ? WAIT : company_reason(String(row.remark)), {
      orderid,
      txid: row.order_id,
      ...(word === 'Success' && { pan_no: row.pan ?? '' }),
    }),
};

export function partner_find_pan(partner: Account): Promise<Reply> {
  const [name, uid] = [name_param('name'), param('uid')];
  // Turns 05/11/1990 or 05-11-1990 into 1990-11-05. Other text passes unchanged and is left to
  // `is_day` in `check`. It happens before `defined_by`, so both spellings describe the same
  // order.
  const dob = param('dob').replace(/^(\d\d)[/-](\d\d)[/-](\d{4})$/, '$3-$2-$1');
  return place_order(partner, FIND_PAN, {
    defined_by: [uid, dob, name.toLowerCase()],
    switch: 'findpan',
    async check() {
      // Dates written as YYYY-MM-DD sort like time, so a plain text comparison finds a birth date
      // in the future.
      if (name.length < 3 || name.length > 100 || !/^\d{12}$/.test(uid) || !is_day(dob) || dob > today())
        throw bad_input('name, a 12 digit uid (Aadhaar) and dob (YYYY-MM-DD) are required.');
      // Zero counts as a rate that was not set, so no search is sold for nothing.
      const price = await find_price(partner);
      if (price <= 0) throw new ApiException('Find PAN rate is not set for your plan.', 'NO_RATE');
      await require_rechpay();
      return price;
    },
    async sell({ order_id: txid, partner_order: orderid }, price) {
      const { state, pan, message, ...searched } = await find_pan(partner, { name, uid, dob }, price, {
        order_id: txid,
        accepted: 'API Request',
        too_soon: 'Frequent transactions cannot be accepted within 10 minutes for the same Aadhaar.',
        refund: `Find PAN REFUND : ${name}`,
      });
      const balance = rupees(searched.balance);
      if (state === 'success') return reply('Success', 'PAN Found', { orderid, txid, pan_no: pan, balance });
      if (state === 'failed')
        return reply('Failed', `Request failed: ${company_reason(message)}`, { orderid, txid });
      // A state that is neither success nor failed is told as pending. Only the failed answer goes
      // without a balance.
      return reply('Pending', WAIT, { orderid, txid, balance });
    },
  });
}
