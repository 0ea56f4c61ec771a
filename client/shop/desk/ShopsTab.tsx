/*
 * Lets the office find shops, switch them on or off one by one or by category, and edit their
 * terms. useList holds the filters and the page and loads rows from shop_campaigns; the category
 * chips and the filter boxes change that one set of filters. Single switches go through list.act
 * and category switches through list.ask, while saving in EditStore calls change and then reloads
 * the list. OfficeList and BulkBox share the same ticks.
 */
import { useState } from 'react';
import { type DeskCategory, type DeskStore, STORES_A_PAGE } from '../../../contract/shop-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { counted, formatCount } from '../../kit/format.ts';
import { Switch } from '../../kit/Switch.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import type { Control } from '../../office/controls.ts';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { useTicks } from '../../office/useTicks.ts';
import { callAdminEnvelope } from '../../shell/callAdmin.ts';
import { BulkBox } from './BulkBox.tsx';
import { type Desk, read } from './desk.ts';
import { EditStore } from './StoreForms.tsx';
import { hindrances, storeColumns } from './storeColumns.tsx';

/**
 * Builds a filter box from a plain map of value to label. Object.entries puts whole-number keys
 * first in rising order, so a map with 1 and 0 lists 0 before 1 however it is written.
 */
const select = <Key extends string>(
  key: Key,
  label: string,
  any: string,
  options: Record<string, string>,
): Control<Key> => ({
  kind: 'select',
  key,
  label,
  any,
  options: Object.entries(options).map(([value, label]) => ({ value, label })),
});

/**
 * The keys must be among the filters that ShopsTab starts with. Those start as '', the state that
 * the third argument puts into words.
 */
const FILTERS = [
  select('active', 'Switch', 'On + off', { 1: 'On only', 0: 'Off only' }),
  select('src', 'Source', 'All sources', { cl: 'Cuelinks', vc: 'vCommission' }),
  select('all', 'Which shops', 'Usable only', { 1: 'All shops' }),
  select('order', 'Order', 'On first, A-Z', {
    sales: 'Most sales',
    clicks: 'Most visits',
    payout: 'Highest store payout',
    sort: 'Our order',
  }),
];

export function ShopsTab({ state, change }: Desk) {
  // Depends on state.counts.active, so the categories and their counts are loaded again when that
  // number changes. Until the first answer there are no chips but All.
  const categories = useLoad(() => read<DeskCategory[]>('shop_categories'), [state.counts.active]).data ?? [];
  const ticks = useTicks();
  const list = useList({
    filters: { q: '', category: '', active: '', src: '', all: '', order: '' },
    async load({ all, ...filter }, { page }) {
      // The filter all is not sent under its own name but turned round: '' asks for usable '1',
      // and '1' asks for usable ''.
      const asked = { ...filter, usable: all ? '' : '1', page, _quiet: true };
      // The total comes beside the results, so this needs the envelope and does not go through
      // read.
      const { results, total } = await callAdminEnvelope('shop_campaigns', asked);
      return { rows: results as DeskStore[], total: Number(total) };
    },
    limit: STORES_A_PAGE,
    paged: true,
  });
  // Keeps the shop as it was when Edit was pressed; null means the form is closed.
  const [edited, edit] = useState<DeskStore | null>(null);
  const { pct } = state.settings;
  const total = list.data?.total ?? 0;
  // Stays undefined for All or until the categories are loaded, and then the buttons for a whole
  // category are not drawn.
  const chosen = categories.find(({ category }) => category === list.filter.category);

  // Sends a list of one shop, with the field's name as the parameter: set(store, 'share', false)
  // sends ids [id] and share '0'.
  const set = ({ id }: DeskStore, field: string, on: boolean) =>
    list.act(() => change('shop_campaign_set', { ids: [id], [field]: on ? '1' : '0' }));
  const switchAll = (action: string, active: string, question: string) => (
    <Button
      kind="plain"
      size="small"
      onClick={() =>
        list.ask({
          title: action,
          question,
          action,
          pin: false,
          // The button is drawn only while chosen is found by this same filter, so the category
          // sent is the one named in the question.
          run: () => change('shop_bulk', { scope: 'category', category: list.filter.category, active }),
        })
      }
    >
      {action}
    </Button>
  );

  return (
    <div className="grid grid-cols-1 gap-2">
      <Chips many label="Categories">
        <Chip selected={!list.filter.category} onClick={() => list.change({ category: '' })}>
          All{' '}
          <small className="opacity-70">
            {formatCount(categories.reduce((all, one) => all + one.total, 0))} shops
          </small>
        </Chip>
        {categories.map(({ category, on_n, usable }) => (
          <Chip
            key={category}
            selected={category === chosen?.category}
            onClick={() => list.change({ category })}
          >
            {category}{' '}
            <small className="opacity-70">
              {formatCount(on_n)} on · {formatCount(usable)} usable
            </small>
          </Chip>
        ))}
      </Chips>
      {chosen && (
        <div className="flex flex-wrap items-center gap-2 rounded-card bg-card px-4 py-2.5 shadow-card">
          <p className="flex-1 basis-24 text-dense text-soft">
            <b className="block font-semibold text-ink">{chosen.category}</b>
            {formatCount(chosen.usable)} usable shops · {formatCount(chosen.on_n)} on
          </p>
          {switchAll('All ON', '1', `Switch ON every usable shop in ${chosen.category}?`)}
          {switchAll('All OFF', '0', `Switch OFF every shop in ${chosen.category}?`)}
        </div>
      )}
      <OfficeList
        label="Shops"
        of={list}
        ticks={ticks}
        empty="No shop found."
        count={counted(total, 'shop')}
        search={{ key: 'q', placeholder: 'Search a shop', live: true }}
        filters={FILTERS}
        columns={[
          ...storeColumns(pct),
          {
            head: 'Switch',
            phone: 'end',
            // A shop that is off and has a hindrance cannot be switched on, but one that is
            // already on can still be switched off, whatever hindrances says.
            cell: (store) => (
              <Switch
                label={
                  <>
                    <span className="sr-only">{store.name} </span>
                    <span className="block w-6 text-sm max-wide:sr-only">{store.active ? 'ON' : 'off'}</span>
                  </>
                }
                checked={store.active === 1}
                disabled={!store.active && hindrances(store).length > 0}
                onChange={(on) => set(store, 'active', on)}
              />
            ),
          },
        ]}
        actions={(store) => (
          <>
            <Button
              kind="plain"
              size="small"
              title="Customers can share (Sell) this store"
              onClick={() => set(store, 'share', !store.share_ok)}
            >
              {store.share_ok ? 'Sell on' : <span className="text-bad">Sell off</span>}
            </Button>
            <Button kind="plain" size="small" onClick={() => edit(store)}>
              Edit
            </Button>
          </>
        )}
      >
        <BulkBox list={list} total={total} ticks={ticks} pct={pct} change={change} />
      </OfficeList>
      {edited && (
        <EditStore
          store={edited}
          pct={pct}
          onClose={() => edit(null)}
          onSave={async (fields) => {
            // Saves before reloading, so that the list reads the new values; if change fails,
            // neither the reload nor 'Saved.' is reached.
            await change('shop_campaign_set', { id: edited.id, ...fields });
            await list.reload();
            return 'Saved.';
          }}
        />
      )}
    </div>
  );
}
