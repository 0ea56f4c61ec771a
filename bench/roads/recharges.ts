// Recharges and both kinds of bill: one table, and the providers who count their own orders.

import { MKBILL_TYPE } from '../../contract/bills.ts';
import { fetch_all } from '../../service/database/sql.ts';
import type { OrderState } from '../../service/money/order-kind.ts';
import { WITH_NOBODY } from '../../service/routing/attempts.ts';
import { RECHARGES } from '../../service/routing/orders.ts';
import type { Sold } from '../../simulators/bills/sold.ts';
import { at_once } from '../fire/tries.ts';
import { follow_up } from './follow-up.ts';
import { hubble_sales } from './gift-cards.ts';
import { type Audit, column, orders_of, type Roads, recent, type Turn } from './road.ts';

/**
 * Operator ids as the shop sends them. The first four are for the recharge road, and the last is
 * for the operator's bill.
 */
const [AIRTEL, JIO, AT_TEZEXCHANGE, GOOGLE_PLAY, CITY_POWER] = ['1', '4', '6', '12', '21'];

/**
 * This condition and the next cut the one table into the three roads below. The type is tested as
 * well, because a catalogue bill belongs to the other road whatever its operator id.
 */
const IS_BBPS = `operator_id = '${CITY_POWER}' AND operator_type <> '${MKBILL_TYPE}'`;
const IS_CATALOGUE = `operator_type = '${MKBILL_TYPE}'`;

/** No provider has it, so its shop should have the money. */
const WAITS_FOR_NOBODY = `SELECT order_id FROM recharges r WHERE status = 'pending' AND ${WITH_NOBODY}`;

export const recharges: Roads = (scene) => {
  const { ask, buy, look, office } = scene;

  /** With `strays`, also the sales of which we have no order at all. */
  async function audit(which: string, strays = false): Promise<Audit> {
    // These three books have the same shape. Hubble's orders have another and are added below,
    // without the gift cards.
    const books = ['/orders', '/mobikwik-payments', '/tezexchange-orders'];
    const sold = (await Promise.all(books.map((book) => look<Sold[]>(book)))).flat();
    const sales = sold
      .map(({ order, state, calls }) => ({
        key: order,
        state: state.toLowerCase() as OrderState,
        times: calls,
      }))
      .concat((await hubble_sales(scene)).filter(({ key }) => !key.startsWith('GC')));
    const orders = await orders_of(RECHARGES, 'number AS customer', which);
    // `these` holds the ids of this road and `all` those of every recharge. A sale of another
    // road's order is dropped here, and one that is in neither set is a stray.
    const [these, all] = [orders, await orders_of(RECHARGES)].map((some) => new Set(column(some, 'id')));
    return {
      orders,
      sales: sales.filter(({ key }) => these!.has(key) || (strays && !all!.has(key))),
      listed: column(await office('recharges', { status: 'pending', ...recent() })),
    };
  }

  // Buys a recharge, sometimes lets the office check one that waits, and in about a third of the
  // turns goes on to a dispute or a resend.
  async function recharge(turn: Turn) {
    const { shop, taps, mobile, ending, pick, one_in } = turn;
    // Airtel and Jio stand twice in the list, so each is picked in two of six cases and the other
    // two in one of six.
    const operator = pick([AIRTEL, AIRTEL, JIO, JIO, AT_TEZEXCHANGE, GOOGLE_PLAY]);
    // An ending of 07 makes the amount 107, so both the number and the amount end in the digits
    // that ask for an outcome.
    const sale = { operator, number: mobile, amount: `1${ending}` };
    const { order_id } = await buy(taps, shop, 'recharge', 'submit', sale);
    if (one_in(3)) {
      // The office asks about what waits, at two desks.
      const waiting = await office('recharges', { status: 'pending', ...recent() });
      // The last in the list may be another turn's order, so a check can meet a recharge that is
      // still being bought. Both desks ask about the same one.
      if (waiting.length > 0) await at_once(2, () => office('recharge_check', { id: waiting.at(-1).id }));
    }
    // `follow_up` returns nothing, so the order's id is given back only when it was not called.
    return one_in(3) ? follow_up(order_id, scene, turn) : { order_id };
  }

  return [
    {
      name: 'recharge',
      weight: 3,
      drive: recharge,
      // Takes what the two bill roads leave. It alone asks for strays, so that a sale without an
      // order is reported once and not by all three roads.
      audit: async () => ({
        ...(await audit(`NOT (${IS_BBPS}) AND NOT ${IS_CATALOGUE}`, true)),
        faults: column(await fetch_all(WAITS_FOR_NOBODY)).map((id) => `${id} waits, and was never sent`),
      }),
    },
    {
      name: 'bill of an operator',
      async drive({ shop, taps, mobile }) {
        // The bill must be fetched first, because its token is what the payment refers to. A
        // double tap pays with the same token.
        const { bill_token } = await ask(shop, 'bbps', 'fetch_bill', {
          operator_id: CITY_POWER,
          account_no: mobile,
        });
        return buy(taps, shop, 'bbps', 'pay_bill', { bill_token, amount: 450 });
      },
      audit: () => audit(IS_BBPS),
    },
    {
      name: 'bill of the catalogue',
      async drive({ shop, taps, mobile }) {
        // The catalogue has its own module, and takes the customer's number as the first of its
        // input values.
        const { bill_token } = await ask(shop, 'mkbill', 'fetch', { id: 1, values: { 0: mobile } });
        return buy(taps, shop, 'mkbill', 'pay', { bill_token, amount: 1200 });
      },
      audit: () => audit(IS_CATALOGUE),
    },
  ];
};
