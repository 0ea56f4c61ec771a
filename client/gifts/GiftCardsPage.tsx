/*
 * Shows one brand's buying page when the route carries an id, and otherwise two tabs whose choice
 * is kept in the query, so that a reload keeps it too.
 */
import { useParams, useSearchParams } from 'react-router';
import { Tabs } from '../kit/Tabs.tsx';
import { ServiceGuard } from '../shell/ServiceGuard.tsx';
import { GiftBrandPage } from './buying/GiftBrandPage.tsx';
import { GiftOrders } from './orders/GiftOrders.tsx';
import { GiftCatalog } from './shelf/GiftCatalog.tsx';

const TABS = [
  { value: 'buy', label: 'Buy' },
  { value: 'orders', label: 'My orders' },
] as const;

export default function GiftCards() {
  const { id } = useParams();
  const [query, setQuery] = useSearchParams();
  // The key mounts a fresh page for another id, so no basket or payment state passes between
  // brands.
  if (id) return <GiftBrandPage key={id} id={id} />;
  const tab = query.get('tab') === 'orders' ? 'orders' : 'buy';
  return (
    <ServiceGuard svc="giftcards" kept={<GiftOrders />}>
      <div className="grid grid-cols-1 gap-3">
        <Tabs
          label="Gift cards"
          tabs={TABS}
          value={tab}
          onChange={(to) => setQuery(to === 'buy' ? {} : { tab: to })}
        >
          {tab === 'orders' ? <GiftOrders /> : <GiftCatalog />}
        </Tabs>
      </div>
    </ServiceGuard>
  );
}
