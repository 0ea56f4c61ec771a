/*
 * Sells a search for a customer's PAN and lists the earlier searches. The price is loaded first
 * and handed to the form together with the payment, which lives here so that the page can react to
 * its result as well. The search tab is merely hidden while History is open, so typed details and
 * a running payment survive the change of tab. History is mounted when opened and removed when
 * left.
 */
import { Search } from 'lucide-react';
import { useState } from 'react';
import type { PanSearched } from '../../contract/pan.ts';
import { callApi } from '../frame/api.ts';
import { IconTile } from '../kit/Icon.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { isAwaited } from '../kit/loads.ts';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { DayHistory } from '../lists/DayHistory.tsx';
import { findServiceEntry } from '../menu.ts';
import { ServiceHead } from '../paying/ServiceHead.tsx';
import { usePayment } from '../paying/usePayment.ts';
import { usePrices } from '../paying/usePrices.ts';
import { findPanColumns } from './find/findPanColumns.ts';
import { SearchForm } from './find/SearchForm.tsx';

const TABS = [
  { value: 'search', label: 'Find PAN' },
  { value: 'history', label: 'History' },
] as const;

export default function FindPan() {
  const [tab, setTab] = useState<'search' | 'history'>('search');
  // Quiet, since Loaded around the form is the place where a failed price shows up.
  const rate = usePrices(() => callApi<{ price: string }>('pan', 'find_rate', { _quiet: true }));
  // Shared with SearchForm, which starts and resets it; here its result takes the heading away.
  const payment = usePayment<PanSearched>({ thing: 'search', failedInForm: true });
  // Stands below the hooks, which React needs to run in the same order on each render.
  if (isAwaited(rate)) return <LoadingBlock />;

  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3">
      {/* On a phone it would push the PAN out of sight. */}
      {!payment.result && (
        <ServiceHead
          mark={<IconTile icon={Search} color={findServiceEntry('/user/find-pan')?.c} size={44} />}
          title="Find PAN"
          text="Know a customer's PAN number from the Aadhaar details."
          per="Per search"
          price={rate.data?.price}
          badges={['Secure', 'Result in seconds', 'PIN protected']}
        />
      )}
      <Tabs label="Find PAN" tabs={TABS} value={tab} onChange={setTab}>
        <div hidden={tab !== 'search'}>
          <Loaded of={rate}>{({ price }) => <SearchForm price={price} payment={payment} />}</Loaded>
        </div>
        {tab === 'history' && (
          <DayHistory
            module="pan"
            action="find_pan_history"
            cols={findPanColumns}
            empty="No Find PAN searches for this period."
          />
        )}
      </Tabs>
    </div>
  );
}
