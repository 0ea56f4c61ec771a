// The affiliate networks Cuelinks and vCommission, the stores behind their links, and the stores' pictures.

import { VC_OFF } from '../../contract/shop.ts';
import type { Company, Simulator } from '../company.ts';
import { button, buttons, live, safe, stand_in_page, state, time, without_keys } from '../html.ts';
import { type Answer, done, type Fields, json, refuse, type Visit } from '../visit.ts';
import { CUELINKS_KEY, cuelinks } from './cuelinks.ts';
import { is_cuelinks, type Market, open_market, type Sale } from './market.ts';
import { picture } from './stores.ts';
import { VCOMMISSION_KEY, vcommission } from './vcommission.ts';

/**
 * Draws one sale for the panels of both networks, with buttons only while it is undecided.
 */
function sale_item(market: Market, sale: Sale): string {
  const { id, store, sub_id, commission, status, made_at } = sale;
  // The button posts the word to the shop-decide control, which stores it as the new status.
  // Confirming therefore uses the network's own word, payable for Cuelinks and approved for
  // vCommission.
  const decide = (label: string, word: string) =>
    button(label, '/shop-decide', { id: String(id), status: word });
  const waits = ['pending', 'validated'].includes(status);
  // Each word that is not a rejection looks fine here, even one a test made up; waiting sales do
  // not use this look.
  const look = ['rejected', 'cancelled'].includes(status) ? 'bad' : 'ok';
  return `<li><p class="head"><b>${safe(market.name_of(store) ?? store)}</b>
      <span class="amount">₹${safe(commission)}</span>${state(waits ? 'wait' : look, status)}${time(made_at)}</p>
    <p class="text">Order OD${id}, sub id ${safe(sub_id || 'none')}</p>
    ${waits ? buttons(decide('Confirm', is_cuelinks(sale) ? 'payable' : 'approved'), decide('Reject', 'rejected')) : ''}
  </li>`;
}

/**
 * The first call fixes the network, and the returned function takes the search text.
 */
const panel = (market: Market, id: string, is_own: (sale: Sale) => boolean) => (about: string) => {
  // Sales stand in the order of their last change, so this gives the fifty latest, newest first.
  // The cut comes before the search, and an older sale is not found even if its text matches.
  const items = market.kept.sales.filter(is_own).slice(-50).reverse();
  const found = items.map((sale) => sale_item(market, sale)).filter((item) => item.includes(about));
  return live(id, found, 'Nothing was bought yet.');
};

const SALE_GUIDE = [
  ['“Buy” in a store', 'makes a pending sale with a commission of ₹100'],
  ['“Confirm”, “Reject” here', 'has its cashback paid, or not'],
] as const;

/** So that a read can be made to fail in its middle. */
const paging: Pick<Company, 'calls' | 'call_of'> = {
  calls: { stores: 'the stores', deals: 'the deals', later: 'a page after the first' },
  // Both page and pageToken count as page numbers: 2 gives later, while 1 or none goes by the
  // path. A path ending in campaigns gives stores, and others give their last part, so
  // pub_api/v3/transactions gives transactions.
  call_of({ path, fields }) {
    if (Number(fields.page ?? fields.pageToken) > 1) return 'later';
    return path.endsWith('campaigns') ? 'stores' : path.replace(/.*\//, '');
  },
};

export const affiliate_networks: Simulator = (world) => {
  // Both networks and the controls work on this one market, which is why a control listed under
  // Cuelinks can change a vCommission sale too.
  const market = open_market(world);
  // Only Cuelinks sales are reported, and only once an address has been saved. The report names
  // the sale alone, without its status.
  const postback = async (sale: Sale) => {
    if (is_cuelinks(sale) && market.kept.postback)
      await world.report(market.kept.postback, { query: { transaction_id: String(sale.id) } });
  };

  /** Where a tracking link leads. Its button posts to the same address. */
  async function store_page(
    { path, method }: Visit,
    store: number,
    sub_id = '',
  ): Promise<Answer | undefined> {
    // Another path, or an id that no listed store has, leaves no name and so no page.
    const name = path === 'store' && market.name_of(store);
    if (!name) return undefined;
    if (method !== 'POST')
      return stand_in_page(
        name,
        '<p>A steel water bottle, ₹1,250</p><form method="post"><button>Buy</button></form>',
      );
    // The sale is stored before it is reported, so a service that asks back on the report finds it
    // in the list.
    const sale = market.sell({ store, sub_id });
    await postback(sale);
    return stand_in_page(name, `<p>Thank you. Your order OD${sale.id} is placed.</p>`);
  }

  // With an id this changes a sale, without one it makes a new one. A store sent along with an id
  // is dropped, so a sale stays with its store.
  function shop_sale({ id, store, ...fields }: Fields): Answer {
    if (!id && !Number(store)) return refuse('Name a store');
    const sale = id ? market.change(id, fields) : market.sell({ ...fields, store: Number(store) });
    return sale ? json({ id: sale.id }) : refuse('No such sale', 404);
  }

  const controls: Company['controls'] = {
    'POST /shop-sale': shop_sale,
    // The change comes first, so the report goes out when the new status can already be read.
    async 'POST /shop-decide'({ id = '', status = '' }) {
      const sale = market.change(id, { status });
      if (!sale) return refuse('No such sale', 404);
      await postback(sale);
      return done();
    },
    'POST /shop-postback'({ address = '' }) {
      // An empty address turns the reports off.
      market.kept.postback = address;
      return done();
    },
    'POST /shop-lists'({ page_size, more, without = '' }) {
      // Each call sets all three values, so a field left out goes back to its default: 500 a page
      // and no added stores. An empty without becomes a list with one empty string, which matches
      // no id.
      Object.assign(market.lists, {
        page_size: Number(page_size) || 500,
        more: Number(more) || 0,
        without: without.split(','),
      });
      return done();
    },
  };

  // The two networks number their campaigns separately. The store page of vCommission adds VC_OFF
  // to the id, which keeps both in one range of store numbers. Cuelinks names its calls after the
  // spread, so its list has no deals.
  return [
    {
      name: 'cuelinks',
      label: 'Cuelinks',
      serves: 'Shop and earn',
      ...paging,
      calls: { stores: 'the stores', later: 'a page after the first' },
      answer: (visit) => cuelinks(market, world.url, visit),
      page: (visit) => store_page(visit, Number(visit.fields.campaign_id), visit.fields.subid),
      controls,
      guide: [...SALE_GUIDE, [CUELINKS_KEY, 'is the key that works']],
      // The saved address appears only as a placeholder, with its keys taken out. It is not sent
      // again, so saving the empty field clears it.
      panel: (about) => `${panel(market, 'cuelinks-sales', is_cuelinks)(about)}
        <details><summary>Where Cuelinks reports</summary>
          <form method="post" action="/shop-postback" class="fields"><label>Address, with ?secret=…
            <input name="address" autocomplete="off" placeholder="${safe(without_keys(market.kept.postback))}"></label>
          <button>Save</button></form></details>`,
    },
    {
      name: 'vcommission',
      label: 'vCommission',
      serves: 'Shop and earn',
      ...paging,
      answer: (visit) => vcommission(market, visit),
      page: (visit) => store_page(visit, VC_OFF + Number(visit.fields.campaign_id), visit.fields.p1),
      guide: [
        ...SALE_GUIDE,
        ['the next run of the jobs', 'brings each change to the service'],
        [VCOMMISSION_KEY, 'is the key that works'],
      ],
      panel: panel(market, 'vcommission-sales', (sale) => !is_cuelinks(sale)),
    },
    {
      name: 'favicons',
      label: 'Pictures of stores',
      outcomes: [],
      // The picture depends on the domain alone, so one that is in neither list gets a picture
      // too.
      page: ({ fields }) => picture(fields.domain ?? ''),
    },
  ];
};
