/*
 * Shows the token counter to a member whose identity is verified, with buying, history and the PSA
 * agent's registration under three tabs. `Tokens` loads the PSA status and hands it, with its
 * reload, through `KycFirst` to `Counter`. There the onboarding state is worked out from the
 * status on each render, and it drives the first tab, the badge in the head and the dot on the PSA
 * tab. The success message is kept above the tabs, so it shows whichever tab is open.
 */
import { useState } from 'react';
import type { PsaStatus } from '../../contract/uti.ts';
import { callApi } from '../frame/api.ts';
import { KycFirst, orKyc } from '../kit/KycFirst.tsx';
import { SuccessBox } from '../kit/MessageBox.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { usePrices } from '../paying/usePrices.ts';
import { Head, UtiLogo } from './pieces.tsx';
import { BuyTokens } from './tokens/BuyTokens.tsx';
import { onboardingOf, PsaAgent } from './tokens/PsaAgent.tsx';
import { TokenHistory } from './tokens/TokenHistory.tsx';

const STATES = {
  done: ['Onboarded', 'ok'],
  pending: ['Pending', 'wait'],
  failed: ['Failed', 'bad'],
  none: ['Not onboarded', 'none'],
} as const;

type Tab = 'buy' | 'history' | 'psa';

export default function Tokens() {
  const status = usePrices(() => callApi<PsaStatus>('tokens', 'psa_status', { _quiet: true }).catch(orKyc));
  return (
    <KycFirst of={status} text="You can buy UTI tokens once your identity is verified.">
      {(psa) => <Counter psa={psa} reload={status.reload} />}
    </KycFirst>
  );
}

function Counter({ psa, reload }: { psa: PsaStatus; reload: () => Promise<unknown> }) {
  const state = onboardingOf(psa);
  // Chosen once: who has just become an agent wants to read his login details.
  const [tab, setTab] = useState<Tab>(state === 'done' ? 'buy' : 'psa');
  const [told, setTold] = useState('');
  // Once onboarded this is `false`, which React renders as nothing, so the tab's label needs no
  // condition of its own.
  const dot = state !== 'done' && (
    <span aria-hidden className="absolute top-2 right-2 size-2 rounded-full bg-wait" />
  );
  const tabs = [
    { value: 'buy', label: 'Buy tokens' },
    { value: 'history', label: 'History' },
    { value: 'psa', label: <>PSA agent{dot}</> },
  ] as const;

  // Also the way from the buying tab to onboarding. The message goes with the change, or it would
  // stand above a tab it does not belong to.
  function choose(next: Tab) {
    setTab(next);
    setTold('');
  }
  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3 [&_section]:max-w-none">
      <Head
        over={<UtiLogo size={44} />}
        title="UTI Tokens"
        text="PAN coupons for your PSA agents"
        state={STATES[state]}
      />
      <SuccessBox msg={told} />
      <Tabs label="UTI Tokens" tabs={tabs} value={tab} onChange={choose}>
        {tab === 'buy' && <BuyTokens waiting={state === 'pending'} onOnboard={() => choose('psa')} />}
        {tab === 'history' && <TokenHistory />}
        {tab === 'psa' && (
          <PsaAgent
            psa={psa}
            reload={() => {
              // The old message goes before the reload. `onApplied` works the other way round: its
              // message appears after the fresh status has arrived, and not at all if that reload
              // rejects.
              setTold('');
              return reload();
            }}
            onApplied={(message) => reload().then(() => setTold(message))}
          />
        )}
      </Tabs>
    </div>
  );
}
