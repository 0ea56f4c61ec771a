/*
 * Joins the recharge providers, their callbacks and the panel into a list of companies. Each
 * provider gets three addresses, for orders, status checks and complaints, and one further company
 * holds the panel and its controls. All of them share one `RechargeProviders`, so an order placed
 * at one address is found from the others.
 */
import type { Company, Simulator } from '../company.ts';
import { NUMBER_GUIDE, OUTCOMES, type Outcome } from '../outcomes.ts';
import { done, type Fields, json, refuse } from '../visit.ts';
import { Callbacks } from './callbacks.ts';
import { PROVIDERS } from './languages.ts';
import { ENDS, RechargeProviders } from './orders.ts';
import { recharge_panel } from './panel.ts';

const EVERY_OUTCOME = Object.keys(OUTCOMES) as Outcome[];

const is_provider = (name: string) => PROVIDERS.some((known) => known === name);

export const recharge_providers: Simulator = (world) => {
  // The two objects need each other. The arrow reads `callbacks` only when an order is reported,
  // by which time the next line has run; passing `callbacks.plan` directly would fail here.
  const providers: RechargeProviders = new RechargeProviders((order, times) => callbacks.plan(order, times));
  const callbacks = new Callbacks(world, providers);

  const orders = (about = '') =>
    providers.shown
      .newest_first()
      .filter(({ order, number }) => order.includes(about) || number.includes(about));

  function change_settings({ provider = '', callback, after }: Fields) {
    if (!is_provider(provider)) return undefined;
    // An empty address is stored too and stops the planned reports, while an absent one changes
    // nothing.
    if (callback !== undefined) callbacks.set_habit(provider, { address: callback.trim() });
    // An empty delay keeps the old one; text that is no number becomes 0 seconds.
    if (after) callbacks.set_habit(provider, { after: Number(after) || 0 });
    return done();
  }

  async function call_back({ provider = '', order = '', status }: Fields) {
    if (!is_provider(provider)) return undefined;
    const found = providers.find(provider, order);
    if (!found) return refuse('Unknown order', 404);
    // Lets later status checks get a readable answer.
    found.mute = undefined;
    // Must precede `send`, which reports the order's current state. With an unknown `status` the
    // map gives undefined, and `end` falls back to the planned end.
    providers.end(found, ENDS.get(status));
    return json(await callbacks.send(found));
  }

  const addresses_of = (name: string): Company[] => [
    {
      name,
      label: `Provider ${name}`,
      address: `/provider/${name}/recharge`,
      outcomes: EVERY_OUTCOME,
      answer: (visit) => providers.recharge(name, visit),
    },
    {
      name: `${name}/status`,
      label: `Provider ${name}, status check`,
      address: `/provider/${name}/status`,
      outcomes: EVERY_OUTCOME,
      answer: (visit) => providers.status(name, visit),
    },
    {
      name: `${name}/dispute`,
      label: `Provider ${name}, complaint`,
      address: `/provider/${name}/dispute`,
      answer: (visit) => providers.dispute(name, visit),
    },
  ];

  const together: Company = {
    name: 'recharge',
    label: 'Recharge orders',
    serves: 'Mobile, DTH, bills',
    outcomes: [],
    controls: {
      'GET /orders': ({ about }) => json(orders(about)),
      'POST /settings': change_settings,
      'POST /callback': call_back,
    },
    guide: NUMBER_GUIDE,
    // The panel shows the 30 newest matches; `GET /orders` returns them all.
    panel: (about) => recharge_panel(orders(about).slice(0, 30), callbacks),
    forget: () => providers.shown.clear(),
  };
  return [together, ...PROVIDERS.flatMap(addresses_of)];
};
