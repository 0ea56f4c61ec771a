import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { buttonLook } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { formatMoney } from '../kit/format.ts';
import { KycNeeded } from '../kit/KycNeeded.tsx';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { useAction } from '../kit/useAction.ts';
import { FeeLine } from './FeeLine.tsx';
import { HowItWorks, type HowStep } from './HowItWorks.tsx';
import { PayButton } from './PayButton.tsx';
import { PayDialog, type PinWords } from './PayDialog.tsx';
import { PaymentProblem } from './PaymentProblem.tsx';
import type { Rupees } from './price.ts';
import type { Paid, Send } from './purchase.ts';
import { usePayment } from './usePayment.ts';
import { askPricesAgain } from './usePrices.ts';

interface Props {
  title: string;
  text?: ReactNode;
  /** Above the title: a partner's mark, or how the last attempt ended. */
  head?: ReactNode;
  steps?: readonly HowStep[];
  /** Fields of its own, above the fee. */
  children?: ReactNode;
  fee: Rupees;
  feeLabel?: string;
  feeNote?: string;
  /** What the member's profile lacks, in words. */
  missing?: readonly string[];
  action?: string;
  disabled?: boolean;
  /** Runs before the PIN is asked for, such as finding the device's position. Its failure is shown. */
  prepare?: () => Promise<unknown>;
  /** Without it the service is asked at once, with no PIN. */
  pin?: PinWords;
  send: Send;
  /** It is active, or waits for a partner's word: time to load the service's status again. */
  onDone: (result: Paid) => void;
}

/** Sells the one-time activation of a service. */
export function ActivationCard(props: Props) {
  const { title, text, head, steps, children, fee, missing = [], disabled, prepare, pin, send } = props;
  const { feeLabel = 'One-time activation fee', action = 'Activate now', onDone } = props;
  const payment = usePayment({
    thing: 'activation',
    lookIn: "your wallet's history",
    failedInForm: true,
    onResult: onDone,
    // The service's status knows whether it is active now, and stands among the prices.
    onProblem: ({ money }) => void (money === 'unknown' && askPricesAgain()),
  });
  const { run, busy } = useAction();
  const { user } = useAuth();
  const costs = Number(fee) > 0;

  async function begin() {
    payment.reset();
    await prepare?.();
    if (pin) payment.start();
    else await payment.pay(send, { confirmed_debit: fee ?? 0 });
  }
  // What the profile lacks then comes with the check, and nothing can be paid before it.
  if (user && user.kyc_status !== 'Completed')
    return (
      <Card>
        <KycNeeded title={title} text="You can activate this once your identity is verified." />
      </Card>
    );
  return (
    <Card className="grid max-w-[560px] grid-cols-1 gap-4">
      {head}
      <header>
        <h2 className="font-semibold text-xl">{title}</h2>
        {text && <p className="mt-0.5 text-soft">{text}</p>}
      </header>
      {steps && <HowItWorks steps={steps} />}
      {children}
      {fee !== undefined && (
        <FeeLine label={feeLabel} note={props.feeNote}>
          {costs ? formatMoney(fee) : 'Free'}
        </FeeLine>
      )}
      {missing.length > 0 && (
        <>
          <ErrorBox msg={`Complete your profile first: ${missing.join(', ')}`} />
          <Link to="/user/profile" className={buttonLook({ kind: 'plain' })}>
            Open profile
          </Link>
        </>
      )}
      <PaymentProblem problem={payment.problem} />
      {payment.result ? (
        // The fee is paid: the button does not come back, however long the status takes to load.
        <p role="status" className="text-center font-medium">
          {payment.result.message}
        </p>
      ) : (
        <PayButton
          payment={payment}
          debit={fee}
          busy={busy}
          disabled={disabled || missing.length > 0}
          onClick={() => run(() => begin().catch(payment.refuse))}
        >
          {action}
        </PayButton>
      )}
      {pin && <PayDialog {...pin} payment={payment} send={send} amount={costs ? fee : undefined} />}
    </Card>
  );
}
