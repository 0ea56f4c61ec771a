/*
 * Leads a shop through three stages, showing one card at a time: activation, fingerprint approval,
 * then withdrawals. The stage is not stored but worked out from the loaded status. The first two
 * cards therefore move on by reloading that status, while a finished withdrawal renews only the
 * history.
 */
import { useReducer } from 'react';
import type { AtmStatus } from '../../contract/banking.ts';
import { callApi } from '../frame/api.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { usePrices } from '../paying/usePrices.ts';
import { ServiceGuard } from '../shell/ServiceGuard.tsx';
import { AtmActivation } from './atm/AtmActivation.tsx';
import { AtmHead } from './atm/AtmHead.tsx';
import { AtmHistory } from './atm/AtmHistory.tsx';
import { AtmKycCard } from './atm/AtmKycCard.tsx';
import { AtmWithdrawCard } from './atm/AtmWithdrawCard.tsx';
import { CommissionCard } from './atm/CommissionCard.tsx';

/**
 * Gives 0 before onboarding, 1 after it, and 2 once `kyc_ok` is true as well, since `Number(true)`
 * is 1. Without onboarding the result is 0 whatever `kyc_ok` says.
 */
const stepOf = ({ onboarded, kyc_ok }: AtmStatus) => (onboarded ? 1 + Number(kyc_ok) : 0);

/** A shop's way from the activation through its fingerprint to cash for its customers. */
export default function UpiAtm() {
  return (
    <ServiceGuard svc="upiatm" kept={<AtmHistory />}>
      <Counter />
    </ServiceGuard>
  );
}

function Counter() {
  const status = usePrices(() => callApi<AtmStatus>('upiatm', 'status', { _quiet: true }));
  // The count is used only as the key of the history: going from 0 to 1 makes React discard the
  // old list and mount a new one, with its chosen period reset. The reducer ignores actions, so
  // `anotherEnded` can be handed on as a plain callback.
  const [ended, anotherEnded] = useReducer((count: number) => count + 1, 0);
  return (
    <Loaded of={status}>
      {(known) => {
        const step = stepOf(known);
        return (
          <div className="grid max-w-[960px] grid-cols-1 gap-3">
            <AtmHead status={known} step={step} />
            <div className="grid grid-cols-1 items-start gap-3 wide:grid-cols-[minmax(0,3fr)_minmax(0,2fr)] [&_section]:max-w-none">
              {step === 0 && <AtmActivation status={known} onDone={status.reload} />}
              {step === 1 && <AtmKycCard onApproved={status.reload} />}
              {step === 2 && <AtmWithdrawCard status={known} onEnded={anotherEnded} />}
              <CommissionCard rates={known.rates} />
            </div>
            {/* Anew and at today after every withdrawal: an unconfirmed one sends the shop here. */}
            <AtmHistory key={ended} />
          </div>
        );
      }}
    </Loaded>
  );
}
