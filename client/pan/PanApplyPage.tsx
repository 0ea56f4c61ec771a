/*
 * Takes a paper PAN application or a correction, keeps the unfinished form as a draft, and shows
 * the result or the history. The service status comes first: it gives the prices and decides
 * between the form and a notice. Draft and round sit in one state, so that a new form and its new
 * round arrive together. The address can ask for History at the start; after that the tab follows
 * from inHistory and the draft's own tab. A payment result is drawn before either of them.
 */
import { useEffect, useState } from 'react';
import type { PaamKind, PaamStatus } from '../../contract/pan-offline.ts';
import { callApi, failedWith } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { Badge } from '../kit/Badge.tsx';
import { Card } from '../kit/Card.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { isAwaited } from '../kit/loads.ts';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { ServiceHead } from '../paying/ServiceHead.tsx';
import { usePayment } from '../paying/usePayment.ts';
import { usePrices } from '../paying/usePrices.ts';
import { ProteanMark } from './nsdl/protean.tsx';
import { type Draft, EMPTY_DRAFT, keepDraft, readDraft } from './offline/apply/draft.ts';
import { History } from './offline/apply/History.tsx';
import { LongForm } from './offline/apply/LongForm.tsx';
import { Result, type Sent } from './offline/apply/Result.tsx';

const TABS = [
  { value: 'new', label: 'New PAN' },
  { value: 'csf', label: 'Correction' },
  { value: 'history', label: 'History' },
] as const;

/**
 * A service that is switched off is an expected answer, so it becomes the value 'off' and leads to
 * the notice. Other failures are thrown on and reach Loaded as errors.
 */
const loadStatus = () =>
  callApi<PaamStatus>('paampan', 'status', { _quiet: true }).catch((failure) => {
    if (failedWith(failure, 'SERVICE_OFF')) return 'off' as const;
    throw failure;
  });

export default function PanApply() {
  const { user } = useAuth();
  // Fixed at the first render, so that the draft is read and kept under one name even if the
  // session's user changes while the page is open.
  const [username] = useState(user?.username ?? '');
  const status = usePrices(loadStatus);
  /** `round` grows with every form that begins anew: ticks and marks of the last one go. */
  const [{ draft, round }, setForm] = useState(() => ({ draft: readDraft(username), round: 0 }));
  // Runs after each change of the draft, so what was typed can be read back on the next visit.
  useEffect(() => keepDraft(username, draft), [username, draft]);
  const begin = (next: Draft) => setForm((now) => ({ draft: next, round: now.round + 1 }));
  /** A file that took long to prepare must not come into the next customer's form. */
  const change = (changed: (before: Draft) => Draft) =>
    setForm((now) => (now.round === round ? { draft: changed(now.draft), round } : now));
  // Matches '?tab=history' and '&tab=history', but not '?mytab=history' or 'tab=history2'. It is
  // read once; later tab changes do not go through the address.
  const [inHistory, setInHistory] = useState(() => /[?&]tab=history\b/.test(location.href));
  const payment = usePayment<Sent>({
    thing: 'application',
    failedInForm: true,
    onResult() {
      // A paid correction leaves History as the tab behind the result, a new application leaves
      // the form. It must be read from the draft before the draft is emptied.
      setInHistory(draft.edit !== null);
      begin(EMPTY_DRAFT);
      // Also when the page was left while the answer was on its way.
      keepDraft(username, EMPTY_DRAFT);
    },
  });

  // Whoever was being corrected has paid: left here, he would stand in a new application.
  function open(tab: PaamKind | 'history', emptied = draft.edit !== null) {
    // Comes first, because a standing result is drawn in place of both the history and the form.
    payment.reset();
    setInHistory(tab === 'history');
    if (tab === 'history') return;
    // With draft.edit null, going from 'new' to 'csf' keeps the typed details and the round. With
    // a correction open, the same tap gives an empty form in a new round. The form's own clearing
    // passes true to force the second way.
    if (emptied) begin({ ...EMPTY_DRAFT, tab });
    else change((before) => ({ ...before, tab }));
  }

  if (isAwaited(status)) return <LoadingBlock />;
  // Null means switched off, and undefined that no status was loaded. NotAvailable relies on the
  // difference when it tells the admin what to do.
  const on = status.data === 'off' ? null : status.data;
  // Equal prices are shown as one figure, different ones as a pair. Without a status both are
  // undefined and count as equal, so the heading simply has no price.
  const onePrice = on?.price_new === on?.price_csf;
  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3">
      {!payment.result && (
        <ServiceHead
          mark={
            <span className="flex items-center gap-2">
              <ProteanMark />
              <Badge tone="brand">Offline</Badge>
            </span>
          }
          title="NSDL Offline PAN"
          text="New PAN or correction, with photo, signature and documents in one go."
          per={onePrice ? 'Per application' : 'New / Correction'}
          price={onePrice ? on?.price_new : [on?.price_new, on?.price_csf]}
          badges={['Protean (NSDL) PAN', 'Aadhaar based', 'Ack in minutes']}
        />
      )}
      <Tabs label="NSDL Offline" tabs={TABS} value={inHistory ? 'history' : draft.tab} onChange={open}>
        {payment.result ? (
          <Result result={payment.result} onHistory={() => open('history')} />
        ) : inHistory ? (
          <History
            onCorrect={(held) => {
              // Puts the application from History into the form as a new round, so LongForm is
              // mounted afresh through its key.
              begin(held);
              setInHistory(false);
              // The row that was tapped may be far down the list, while the form starts at the
              // top.
              scrollTo({ top: 0 });
            }}
          />
        ) : (
          <Loaded of={status}>
            {() =>
              on?.configured ? (
                <LongForm
                  key={round}
                  draft={draft}
                  setDraft={change}
                  status={on}
                  payment={payment}
                  onEmpty={() => open(draft.tab, true)}
                />
              ) : (
                <NotAvailable switchedOn={on !== null} forAdmin={user?.usertype === 'mainadmin'} />
              )
            }
          </Loaded>
        )}
      </Tabs>
    </div>
  );
}

/**
 * Visitors get the same words whatever the cause; the main admin is also told which setting to
 * change, the key or the service switch.
 */
const NotAvailable = ({ switchedOn, forAdmin }: { switchedOn: boolean; forAdmin: boolean }) => (
  <Card>
    <EmptyState
      title="Not available right now"
      text="This service is being set up. Please try again later."
      action={
        forAdmin && (
          <p className="text-dense text-soft">
            <b>For the admin:</b>{' '}
            {switchedOn
              ? 'save the PAAM API key in Admin > NSDL Offline.'
              : 'switch it on in Admin > Services on/off > NSDL Offline.'}
          </p>
        )
      }
    />
  </Card>
);
