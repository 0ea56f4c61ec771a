// Hubble, who sells gift cards: production with its webhooks, staging, and a host for pictures.

import { createHmac } from 'node:crypto';
import type { Company, Simulator } from '../company.ts';
import { stand_in_page } from '../html.ts';
import { ORDER_OUTCOMES } from '../outcomes.ts';
import { done, json, refuse } from '../visit.ts';
import { live_products, type Product, sandbox_products } from './brands.ts';
import { ENDINGS, finish, type Order, record_of } from './orders.ts';
import { hubble_panel } from './panel.ts';
import { draw_picture } from './pictures.ts';
import { type Account, CALLS, call_of, KEYS, serve } from './server.ts';

/**
 * Both the starting secret and the one that returns when a blank secret is entered.
 */
export const HOOK_SECRET = 'demo-hook';

const FULL_WALLET = 5_000_000;
const LOW_WALLET = 5000;

/**
 * A function, not a constant, so that production and staging do not share one order list or token
 * table.
 */
const new_account = (): Account => ({ orders: [], wallet: FULL_WALLET, tokens: {} });

export const hubble: Simulator = (world) => {
  const kept = world.kept('hubble', () => ({
    live: new_account(),
    test: new_account(),
    secret: HOOK_SECRET,
    /** What differs by now from the first catalogue, by brand. */
    changes: {} as Record<string, Partial<Product>>,
  }));
  // Taking the account out once is enough, because its fields change while the object stays. The
  // secret is replaced as a whole and must be read from kept when needed.
  const { live } = kept;
  // Worked out on each call, so a change made by a control shows in the next answer. The spread is
  // shallow: a change to a nested field such as amountRestrictions would have to bring the whole
  // object.
  const products = () =>
    live_products(world.url).map((product) => ({ ...product, ...kept.changes[product.id] }));
  // Newest first. The filter makes a new array, so reverse() leaves the book in its own order, and
  // an empty text matches every reference.
  const orders = (about = '') =>
    live.orders.filter(({ referenceId }) => referenceId.includes(about)).reverse();

  async function report(event: object) {
    // Serialised once, because the signature covers these exact characters; a second, differently
    // written text would not match x-verify.
    const body = JSON.stringify(event);
    const headers = { 'x-verify': createHmac('sha256', kept.secret).update(body).digest('base64') };
    return json(await world.report('/portal_api/hubble_hook.php', { json: body, headers }));
  }

  const waits = (order: Order) =>
    world.later(5, () => {
      // By now a look-up or a control may have ended the order and cleared ends. Then only its
      // record is reported, and a failed order is not refunded a second time.
      if (order.ends) finish(live, order, order.ends);
      return report(record_of(order));
    });

  function announce(brand: string, change: Partial<Product>, event: object) {
    if (!products().some(({ id }) => id === brand)) return refuse('No such brand');
    // Merged with earlier changes of the brand, so a new discount does not undo an INACTIVE
    // status.
    kept.changes[brand] = { ...kept.changes[brand], ...change };
    return report(event);
  }

  const production: Company = {
    name: 'hubble',
    label: 'Hubble',
    serves: 'Gift cards, Google Play',
    outcomes: ORDER_OUTCOMES,
    calls: CALLS,
    call_of,
    answer: (visit) => serve({ keys: KEYS.live, account: live, products, waits }, visit),
    guide: [
      ...Object.entries(ENDINGS).map(([ending, [, words]]) => [`₹ … ${ending}`, words] as const),
      ['others', 'succeeds at once'],
    ],
    panel: (about) => hubble_panel(live, orders(about), products()),
    controls: {
      'GET /hubble-orders': ({ about }) => json(orders(about)),
      /** Ends an order; with `quietly` nobody is told. */
      'POST /hubble-order': ({ order: reference, status = 'SUCCESS', quietly }) => {
        const order = live.orders.find(({ referenceId }) => referenceId === reference);
        if (!order) return refuse('No such order');
        // finish() does not check the present status. Repeating SUCCESS would draw new card
        // numbers, and repeating FAILED would pay the amount back again.
        if (order.status !== status) finish(live, order, status);
        return quietly ? done() : report(record_of(order));
      },
      'POST /hubble-discount': ({ brand = '', percent, from: validFrom, to: validTo }) => {
        const discount = Number(percent);
        const event = { brandId: brand, subventionPercentage: discount, validFrom, validTo };
        // A discount with a start or an end is only reported; the catalogue keeps its old
        // percentage. Without dates it changes the catalogue too.
        return announce(brand, validFrom || validTo ? {} : { discountPercentage: discount }, event);
      },
      'POST /hubble-brand': ({ brand = '', status = 'INACTIVE' }) =>
        announce(brand, { status }, { id: brand, status }),
      'POST /hubble-wallet': ({ balance }) => {
        // No balance fills the wallet, and an unreadable one counts as 0.
        live.wallet = balance ? Number(balance) || 0 : FULL_WALLET;
        // The threshold itself is not low: 4000 sends a report, 5000 does not.
        return live.wallet < LOW_WALLET ? report({ balance: live.wallet, threshold: LOW_WALLET }) : done();
      },
      'POST /hubble-secret': ({ secret }) => {
        kept.secret = secret?.trim() || HOOK_SECRET;
        return done();
      },
    },
  };

  // It has no waits, so a pending order here ends only when it is looked up and sends no webhook.
  const sandbox = { keys: KEYS.test, account: kept.test, products: () => sandbox_products(world.url) };
  const store = () =>
    stand_in_page('Gift card balance', '<p class="text">The brand tells here what is left on a card.</p>');
  return [
    production,
    { name: 'hubble_staging', label: 'Hubble, staging', answer: (visit) => serve(sandbox, visit) },
    {
      name: 'hubble_pictures',
      label: 'Pictures of gift cards',
      address: '/gift-pictures/',
      outcomes: [],
      page: draw_picture,
    },
    { name: 'gift-store', label: "A brand's own page", outcomes: [], page: store },
  ];
};
