/*
 * Shows which stores have deals, why those deals are or are not seen by customers, and a button to
 * switch a store on or off. One shop_deals read fills the whole tab: totals, stores and the latest
 * deals. A switch runs through useDeeds, which is given that read's reload so the states can be
 * brought up to date afterwards.
 */
import type { DealStore, DeskDeals } from '../../../contract/shop-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { counted, formatCount } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { OfficeList } from '../../office/OfficeList.tsx';
import { DeedsShown, useDeeds } from '../../office/useDeeds.tsx';
import { type Desk, read } from './desk.ts';
import { StoreName } from './StoreName.tsx';

/**
 * The words and the text colour for each state. A state without an entry here would break the
 * State cell, which reads both without a check.
 */
const STATES = {
  shown: ['Shown to customers', 'text-ok'],
  off: ['Store is OFF', 'text-soft'],
  twin: ['Hidden: the same store pays more in the other network', 'text-wait'],
  unusable: ['Store not usable', 'text-bad'],
};

/**
 * The dot belongs to the domain, so a store with an empty domain shows the count of deals alone.
 */
const Store = (store: DealStore) => (
  <StoreName store={store} note={`${store.domain && `${store.domain} · `}${counted(store.n, 'deal')}`} />
);

const State = ({ state }: DealStore) => (
  <span className={`block font-medium wide:w-52 ${STATES[state][1]}`}>{STATES[state][0]}</span>
);

export function DealsTab({ change }: Desk) {
  const loaded = useLoad(() => read<DeskDeals>('shop_deals'));
  // One set of deeds serves all rows, so while one switch is running the buttons of every store
  // are disabled.
  const deeds = useDeeds(loaded.reload);
  // Only off and shown can be changed by the switch: off sends active '1', shown sends '0'. For
  // twin and unusable this gives false, and the row has no button, since the reason for hiding
  // lies elsewhere.
  const toggle = ({ id, state }: DealStore) =>
    (state === 'off' || state === 'shown') && (
      <Button
        kind="plain"
        size="small"
        disabled={deeds.busy}
        onClick={() =>
          deeds.act(() => change('shop_campaign_set', { id, active: state === 'off' ? '1' : '0' }))
        }
      >
        {state === 'off' ? 'Switch store ON' : 'Switch OFF'}
      </Button>
    );
  return (
    <Loaded of={loaded}>
      {({ total, shown, master_on, stores, deals }) => (
        <div className="grid grid-cols-1 gap-3">
          <Card title="Deals">
            <p className="text-dense text-soft">
              {formatCount(total)} deals are read from the network. A deal is shown to customers (Shop or Sell
              &amp; Earn, Deals tab) only when its store is switched ON in Shops, and the master switch is ON.
              At most 8 deals of one store are shown. Shown now: <b className="text-ink">{shown}</b>.
              {!master_on && (
                <span className="text-bad">
                  {' '}
                  The master switch is OFF, so customers see nothing yet (Setup tab).
                </span>
              )}
            </p>
          </Card>
          <OfficeList
            label="Stores with deals"
            rows={stores}
            count={false}
            empty={'No deals yet. In Setup press "Read deals now".'}
            columns={[
              { head: 'Shop', fills: true, phone: 'head', cell: Store },
              { head: 'State', phone: 'under', cell: State },
            ]}
            actions={toggle}
          />
          {deals.length > 0 && (
            <Card title="Latest deals">
              <ul className="grid gap-1 text-dense">
                {deals.map(({ id, name }) => (
                  <li key={id}>• {name}</li>
                ))}
              </ul>
            </Card>
          )}
          <DeedsShown of={deeds} />
        </div>
      )}
    </Loaded>
  );
}
