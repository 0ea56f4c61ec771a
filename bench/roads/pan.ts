// NSDL e-KYC at InsPay, Find PAN at rechpay, and the paper application at PAAM Connect.

import { SEARCHES } from '../../service/pan/find/orders.ts';
import { APPLICATIONS } from '../../service/pan/nsdl/orders.ts';
import { OFFLINE_APPLICATIONS } from '../../service/pan/offline/applications.ts';
import { paam_settings_save } from '../../service/pan/offline/settings.ts';
import type { Application } from '../../simulators/inspay/applications.ts';
import { filled } from '../../test/pan-offline.ts';
import { at_once } from '../fire/tries.ts';
import { column, orders_of, type Roads, sales_of } from './road.ts';

/**
 * InsPay's words for a state in ours. The audit of the e-KYC road compares the provider with our
 * orders through this map.
 */
const INSPAY_STATES = { Success: 'success', Pending: 'pending', Failure: 'failed' } as const;

const PERSON = {
  first_name: 'Mira',
  last_name: 'Kale',
  name: 'Mira Kale',
  dob: '31/01/1990',
  gender: 'Female',
};

/**
 * The roads are handed over only after the setting is saved, so no turn can start before
 * `auto_probe` is on. For every other field the callback gives undefined.
 */
export const pan: Roads = async ({ ask, buy, office, outside }) => {
  await paam_settings_save((field) => (field === 'auto_probe' ? true : undefined));
  return [
    {
      name: 'NSDL e-KYC PAN',
      // Ends in one of three ways: no link was given, the link was never opened, or the customer
      // finished at the provider and came back. In each case the order is returned.
      async drive({ shop, mobile, ending, pick }) {
        const { order_id, redirect } = await buy(1, shop, 'pan', 'nsdl_apply', {
          ...PERSON,
          mobile,
          email: 'mira@example.in',
        });
        // Endings from 90 to 99 stand for customers who get a link and never open it.
        if (!redirect || ending.startsWith('9')) return { order_id };
        // The customer ends it on Protean's page, and comes back to us while InsPay reports.
        const body = new URLSearchParams({ result: pick(['success', 'success', 'failed']) });
        // The redirect is not followed by itself, because the next step needs its `location`
        // header to visit our return address as the customer's browser would.
        const { headers } = await fetch(redirect, { method: 'POST', body, redirect: 'manual' });
        await fetch(headers.get('location')!, { redirect: 'manual' });
        return { order_id };
      },
      async audit() {
        const { applications } = outside.book<{ applications: Application[] }>('inspay');
        // States are looked up by order id. A request that reached InsPay but left no application
        // there is counted as failed, through the `?? 'failed'` below.
        const states = new Map(applications.map(({ order, status }) => [order, INSPAY_STATES[status]]));
        return {
          orders: await orders_of(APPLICATIONS),
          sales: sales_of(
            outside.seen(/^inspay\/.*(new_pan|correction)$/),
            ({ fields: { orderid = '' } }) => ({ key: orderid, state: states.get(orderid) ?? 'failed' }),
            ['silence', 'an unknown word'],
          ),
          listed: column((await office('pending_services')).nsdl),
          open_is_taken: true,
        };
      },
    },
    {
      name: 'Find PAN',
      // Both taps carry the same `uid`, made from the mobile that belongs to this turn alone. The
      // audit selects it as the customer, so two charges for one search show up.
      drive: ({ shop, taps, mobile }) =>
        buy(taps, shop, 'pan', 'find_pan', { ...PERSON, uid: `55${mobile}` }),
      async audit() {
        // The book is keyed by transaction id. A search with a non-empty entry succeeded, and a
        // request without one counts as failed.
        const found = outside.book<Record<string, string>>('rechpay-searches');
        return {
          orders: await orders_of(SEARCHES, 'uid AS customer'),
          sales: sales_of(outside.seen(/^rechpay\/api\/panfind$/), ({ fields: { txn_id = '' } }) => ({
            key: txn_id,
            state: found[txn_id] ? 'success' : 'failed',
          })),
          listed: column((await office('pending_services')).find),
        };
      },
    },
    {
      name: 'NSDL Offline',
      // Submits the paper form, and for about half of the successful ones goes on to a hold and a
      // paid correction.
      async drive({ shop, taps, mobile, one_in }) {
        const form = filled({ mobile, aadhaar_number: `56${mobile}` });
        const { order_id, state } = await buy(taps, shop, 'paampan', 'submit', form);
        // An order that is not yet a success is left alone, and so is every second success on
        // average.
        if (state !== 'success' || one_in(2)) return { order_id };
        // The desk holds it, and the shop pays for a correction.
        const [{ id }] = await office('paam_apps', { search_input: order_id });
        // The hold is awaited before the shop edits, so both edits meet an application that the
        // desk has already put on hold.
        await office('paam_hold', { id, reason: 'The photo is dark' });
        // The same edit is sent twice at once, to see that a double tap on the correction does no
        // harm. This branch gives back the answers to the edits and not the order id, unlike the
        // branch above.
        return at_once(2, () => ask(shop, 'paampan', 'edit', { ...form, order_id }));
      },
      async audit() {
        // An acknowledgement number is the proof that the application was taken; an entry without
        // one counts as failed.
        const taken = outside.book<Record<string, { ack_no: string }>>('paam');
        return {
          orders: await orders_of(OFFLINE_APPLICATIONS, 'mobile AS customer'),
          sales: sales_of(outside.seen(/^paam\/application\/new$/), ({ fields: { order_id = '' } }) => ({
            key: order_id,
            state: taken[order_id]?.ack_no ? 'success' : 'failed',
          })),
          listed: column(await office('paam_pending', { limit: 1000 })),
        };
      },
    },
  ];
};
