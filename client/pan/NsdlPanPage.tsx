import { type ReactNode, useState } from 'react';
import { useLocation, useSearchParams } from 'react-router';
import type { NsdlRate, NsdlReturn } from '../../contract/pan.ts';
import { callApi } from '../frame/api.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { isAwaited } from '../kit/loads.ts';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { DayHistory } from '../lists/DayHistory.tsx';
import { ServiceHead } from '../paying/ServiceHead.tsx';
import { usePrices } from '../paying/usePrices.ts';
import { ServiceGuard } from '../shell/ServiceGuard.tsx';
import { ApplicationForm } from './nsdl/ApplicationForm.tsx';
import { NsdlActivation } from './nsdl/NsdlActivation.tsx';
import { NsdlRowActions, nsdlHistoryColumns } from './nsdl/nsdlActions.tsx';
import { ProteanMark, ToProtean } from './nsdl/protean.tsx';
import { ReturnPanel } from './nsdl/ReturnPanel.tsx';

/** What the browser brings back from the Protean page. */
type Back = Record<'txid' | 'status' | 'opid', string>;

export default function NsdlPan() {
  const [query, setQuery] = useSearchParams();
  const [page, setPage] = useState<string>();
  const visit = useLocation().key;
  const [txid = '', status = '', opid = ''] = ['txid', 'status', 'opid'].map((name) => query.get(name) ?? '');
  // In the phone app the screen stays while the customer is away, and begins anew with his return.
  return (
    <>
      <Visit
        key={`${visit} ${query}`}
        back={{ txid, status, opid }}
        first={txid || query.get('tab') === 'history' ? 'history' : 'apply'}
        onPaid={(opened) => {
          // Who presses Back at Protean finds his application, and no empty form as if nothing had been paid.
          setQuery({ tab: 'history' }, { replace: true });
          setPage(opened);
        }}
      />
      {page && <ToProtean address={page} onClose={() => setPage(undefined)} />}
    </>
  );
}

const TABS = [
  { value: 'apply', label: 'New application' },
  { value: 'history', label: 'History' },
] as const;

interface Props {
  back: Back;
  first: 'apply' | 'history';
  /** With the page on which the customer goes on, unless the application has ended already. */
  onPaid: (page: string | undefined) => void;
}

function Visit({ back, first, onPaid }: Props) {
  const returned = useLoad(async () =>
    back.txid ? callApi<NsdlReturn>('pan', 'nsdl_return', { ...back, _quiet: true }) : null,
  );
  // The return may settle an application that the list holds.
  const history = !returned.loading && (
    <DayHistory
      module="pan"
      action="nsdl_history"
      cols={nsdlHistoryColumns}
      empty="No NSDL PAN applications for this period."
      actions={(row) => <NsdlRowActions row={row} onOpen={onPaid} />}
    />
  );
  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3">
      {/* First, for it is what the shop has come back for. */}
      {back.txid && (
        <Loaded of={returned}>
          {(application) => application && <ReturnPanel application={application} />}
        </Loaded>
      )}
      <ServiceGuard svc="nsdl" kept={history || <LoadingBlock />}>
        <Counter first={first} history={history} onPaid={onPaid} />
      </ServiceGuard>
    </div>
  );
}

function Counter({ first, history, onPaid }: Omit<Props, 'back'> & { history: ReactNode }) {
  const [tab, setTab] = useState(first);
  const rate = usePrices(() => callApi<NsdlRate>('pan', 'nsdl_rate', { _quiet: true }));
  if (isAwaited(rate)) return <LoadingBlock />;

  return (
    <>
      <ServiceHead
        mark={<ProteanMark />}
        title="NSDL e-KYC PAN"
        text="Apply for a new PAN or a correction with Aadhaar e-KYC, completed on the Protean page."
        per="Per application"
        price={rate.data?.activated ? rate.data.price : undefined}
        badges={['Official portal', 'Instant e-KYC', 'Secure']}
      />
      <Tabs label="NSDL PAN" tabs={TABS} value={tab} onChange={setTab}>
        <div hidden={tab !== 'apply'} className="[&_section]:max-w-none">
          <Loaded of={rate}>
            {(known) =>
              known.activated ? (
                <ApplicationForm rate={known} onApplied={onPaid} />
              ) : (
                <NsdlActivation fee={known.activation_fee} onDone={rate.reload} />
              )
            }
          </Loaded>
        </div>
        {tab === 'history' && history}
      </Tabs>
    </>
  );
}
