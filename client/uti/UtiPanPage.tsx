/*
 * Runs the PAN 2.0 counter: a new application on one tab, earlier ones on the other. `loadStatus`
 * settles what the page may show: the counter, a notice that the service is off with the history
 * below it, or what `KycFirst` makes of another failure. The address then chooses the first tab,
 * and `Counter` shows the form or the activation card by `status.active`. A finished activation
 * reloads the status, which brings the form in its place.
 */
import { useState } from 'react';
import { useLocation, useSearchParams } from 'react-router';
import type { Pan2Status } from '../../contract/uti.ts';
import { callApi, failedWith } from '../frame/api.ts';
import { Card } from '../kit/Card.tsx';
import { KycFirst, orKyc } from '../kit/KycFirst.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { ActivationCard } from '../paying/ActivationCard.tsx';
import { buying } from '../paying/purchase.ts';
import { ServiceHead } from '../paying/ServiceHead.tsx';
import { usePrices } from '../paying/usePrices.ts';
import { UtiPanForm } from './pan2/UtiPanForm.tsx';
import { UtiPanHistory } from './pan2/UtiPanHistory.tsx';

const TABS = [
  { value: 'apply', label: 'New application' },
  { value: 'history', label: 'History' },
] as const;

const STEPS = [
  ['Fill the form', 'Four short steps'],
  ['Confirm with PIN', 'The price of your plan is taken from the wallet'],
  ['Upload documents', 'On the secure UTI page, then track the status here'],
] as const;

/**
 * A service that is switched off is turned from a failure into an ordinary status, so that the
 * page can still show the history. Other failures go on to `orKyc`.
 */
const loadStatus = () =>
  callApi<Pan2Status>('utipan', 'status', { _quiet: true }).catch((failure) => {
    // The cast hides that the prices and `active` are absent here, so `service_on` must be checked
    // before they are read.
    if (failedWith(failure, 'SERVICE_OFF')) return { service_on: false } as Pan2Status;
    return orKyc(failure);
  });

export default function UtiPan() {
  const [query] = useSearchParams();
  // The router gives each navigation a key of its own. As part of the `key` of `Counter` it makes
  // a return to the very same address start the counter afresh too. With `back=docs` the counter
  // opens on the history with the thanks, with `tab=history` on the history alone, and otherwise
  // on the form.
  const visit = useLocation().key;
  const status = usePrices(loadStatus);
  return (
    <KycFirst of={status} text="You can apply for PAN cards once your identity is verified.">
      {(known) =>
        known.service_on ? (
          // In the phone app the screen stays while the customer is away, and begins anew with his return.
          <Counter
            key={`${visit} ${query}`}
            status={known}
            returned={query.get('back') === 'docs'}
            first={query.get('back') === 'docs' || query.get('tab') === 'history' ? 'history' : 'apply'}
            reload={status.reload}
          />
        ) : (
          <div className="grid max-w-[720px] grid-cols-1 gap-3">
            <Card title="Service is switched off">
              PAN 2.0 is temporarily unavailable. Please try again later.
            </Card>
            <UtiPanHistory />
          </div>
        )
      }
    </KycFirst>
  );
}

interface Props {
  status: Pan2Status;
  /** From the page where documents are uploaded. */
  returned: boolean;
  /**
   * Read once, as the first value of the tab's state. A later change has an effect because the
   * `key` changes with the address and mounts a new counter.
   */
  first: 'apply' | 'history';
  reload: () => void;
}

function Counter({ status, returned, first, reload }: Props) {
  // The form is hidden and stays mounted while the history is open, so what was typed is not lost
  // by a look at the other tab. The history is mounted anew each time its tab is opened.
  const [tab, setTab] = useState(first);
  // Set by the form while its result is on the screen, which takes the head with the prices away;
  // the form sets it back when a new application begins.
  const [sold, setSold] = useState(false);
  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3">
      {returned && tab === 'history' && (
        <Card role="status" title="Documents sent">
          Thank you. We will update the status of your application here. Use Track to see the latest.
        </Card>
      )}
      {!sold && (
        <ServiceHead
          mark={<span className="font-medium text-faint text-sm">UTI · Form 49A</span>}
          title="PAN 2.0"
          text="Apply for a new PAN card (physical or digital e-PAN) in four easy steps. The amount is taken from your wallet only when you confirm with your PIN."
          per="Physical PAN / e-PAN"
          price={[status.paper_pan_rate, status.epan_rate]}
          badges={[status.active ? 'Active' : 'Not active', 'PIN protected', 'Instant refund on failure']}
        />
      )}
      <Tabs label="PAN 2.0" tabs={TABS} value={tab} onChange={setTab}>
        <div hidden={tab !== 'apply'} className="[&_section]:max-w-none">
          {status.active ? (
            <UtiPanForm prices={status} onResult={setSold} />
          ) : (
            <ActivationCard
              title="Activate PAN 2.0"
              text="One-time activation. After this you can submit unlimited applications."
              steps={STEPS}
              fee={status.activation_fee}
              feeLabel="Activation fee"
              pin={{ title: 'Activate PAN 2.0', lines: [['Service', 'PAN 2.0']] }}
              send={buying('utipan', 'activate')}
              onDone={reload}
            />
          )}
        </div>
        {tab === 'history' && <UtiPanHistory />}
      </Tabs>
    </div>
  );
}
