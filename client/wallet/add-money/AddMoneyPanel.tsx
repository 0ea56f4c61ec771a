/*
 * Takes a member from picking an amount to the outcome of the payment. The methods are loaded
 * first and handed to useTopUp, which holds the whole attempt; the panel only reads its step,
 * watch, apps and qr to decide what to draw. These are tested separately, so a watched order or
 * the app picker can stand above the steps. A payment that ends is reported through onEnded, which
 * useTopUp receives.
 */
import { WalletMinimal } from 'lucide-react';
import type { AddMoneyMethod } from '../../../contract/top-ups.ts';
import { callApi, failedWith } from '../../frame/api.ts';
import { Card } from '../../kit/Card.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { KycNeeded } from '../../kit/KycNeeded.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { HowItWorks } from '../../paying/HowItWorks.tsx';
import { isPayable } from './amount.ts';
import { BankTransfer } from './BankTransfer.tsx';
import { PayStep } from './PayStep.tsx';
import { PayWatcher } from './PayWatcher.tsx';
import { PendingPayments } from './PendingPayments.tsx';
import { PickStep } from './PickStep.tsx';
import { StepsHead } from './StepsHead.tsx';
import { UpiAppPicker } from './UpiAppPicker.tsx';
import { UpiQrPayPanel } from './UpiQrPayPanel.tsx';
import { useTopUp } from './useTopUp.ts';

type Config = { active: boolean; methods: Array<AddMoneyMethod & { enabled?: boolean }> };

/** `needsKyc` holds the service's words for a member who may not add money yet. */
async function loadMethods(): Promise<{ methods: AddMoneyMethod[]; needsKyc?: string }> {
  try {
    const config = await callApi<Config | null>('wallet', 'add_money_config', { _quiet: true });
    // No config or an inactive one gives an empty list. A method without an enabled flag counts as
    // on; only an explicit false removes it.
    return { methods: config?.active ? config.methods.filter(({ enabled }) => enabled !== false) : [] };
  } catch (failure) {
    // This refusal becomes a normal result, so that Loaded still renders its child and Unavailable
    // can show the message. Other failures are thrown on to useLoad.
    if (failedWith(failure, 'KYC_REQUIRED')) return { methods: [], needsKyc: failure.message };
    throw failure;
  }
}

const HOW = [
  ['Pick an amount', 'Choose how much to add'],
  ['Pay with UPI or card', 'Approve in your app'],
  ['Wallet updates', 'Money is added automatically'],
] as const;

function Unavailable({ needsKyc }: { needsKyc?: string }) {
  return (
    <Card>
      {needsKyc ? (
        <KycNeeded title={needsKyc} text="You can add money once your identity is verified." />
      ) : (
        <EmptyState
          icon={WalletMinimal}
          title="Add money is temporarily unavailable. Please try again later."
        />
      )}
    </Card>
  );
}

/** `onEnded`: a payment has succeeded or failed. */
export function AddMoneyPanel({ onEnded }: { onEnded: () => void }) {
  const config = useLoad(loadMethods);
  // Hooks must run on each render, so useTopUp gets an empty list until the methods have arrived.
  const topUp = useTopUp(config.data?.methods ?? [], onEnded);
  const { method, amount, step, watch, apps, qr } = topUp;
  const picking = step === 'pick';

  // Called only once a method exists, which is why method is a parameter here and not the outer
  // value that may be missing. The head shows 1 while the amount is not payable, 2 once it is, and
  // 3 after picking.
  const steps = (method: AddMoneyMethod, methods: AddMoneyMethod[]) => (
    <>
      <Outcome err={topUp.err} />
      {step !== 'paid' && <StepsHead current={picking ? (isPayable(amount, method) ? 2 : 1) : 3} />}
      {picking && <PickStep topUp={topUp} method={method} methods={methods} />}
      {(step === 'pay' || step === 'sent') && !qr && <PayStep topUp={topUp} method={method} />}
      {qr && (
        <UpiQrPayPanel
          order={qr}
          onPaid={topUp.qrPaid}
          onDone={topUp.startOver}
          onAgain={() => topUp.go('pay')}
        />
      )}
    </>
  );

  // The order id is the key of the watcher, so following another order starts a fresh one with its
  // own clock and no old result. The second column belongs to picking and goes away once the
  // member moves on.
  return (
    <div className="grid grid-cols-1 items-start gap-3 split:grid-cols-[minmax(0,3fr)_minmax(0,2fr)]">
      <div className="grid grid-cols-1 gap-3">
        {watch && (
          <PayWatcher key={watch.orderId} watch={watch} onEnded={topUp.ended} onClose={topUp.closeWatch} />
        )}
        {apps && <UpiAppPicker order={apps} amount={amount} />}
        <Loaded of={config}>
          {({ methods, needsKyc }) => (method ? steps(method, methods) : <Unavailable needsKyc={needsKyc} />)}
        </Loaded>
      </div>
      {picking && config.data && (
        <div className="grid grid-cols-1 gap-3">
          <PendingPayments orders={topUp.pending} onCheck={topUp.follow} />
          <BankTransfer />
          {method && (
            <Card title="How it works">
              <HowItWorks steps={HOW} />
            </Card>
          )}
        </div>
      )}
    </div>
  );
}
