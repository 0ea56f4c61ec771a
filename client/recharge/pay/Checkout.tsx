import type { ComponentProps } from 'react';
import type { RechargeResult } from '../answers.ts';
import { ConfirmSheet } from './ConfirmSheet.tsx';
import { RechargePin } from './RechargePin.tsx';

export type CheckoutStep = '' | 'confirm' | 'pin';

interface Props extends Omit<ComponentProps<typeof ConfirmSheet>, 'open' | 'onConfirm' | 'onClose'> {
  step: CheckoutStep;
  onStep: (step: CheckoutStep) => void;
  onDone: (result: RechargeResult) => void;
  onFail: (message: string) => void;
}

/** From a chosen amount to the result: one look, one tap, the PIN. */
export const Checkout = ({ step, onStep, onDone, onFail, ...purchase }: Props) => (
  <>
    <ConfirmSheet
      {...purchase}
      open={step === 'confirm'}
      onConfirm={() => onStep('pin')}
      onClose={() => onStep('')}
    />
    {step === 'pin' && (
      <RechargePin
        title="Enter PIN to recharge"
        kind={purchase.kind}
        order={{
          number: purchase.number,
          operator: purchase.operator.operator_id,
          amount: purchase.amount,
        }}
        operatorName={purchase.operator.operator_name}
        onDone={onDone}
        onFail={onFail}
        onClose={() => onStep('')}
      />
    )}
  </>
);
