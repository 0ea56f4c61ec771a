/*
 * Leads a prepaid mobile recharge through two screens that one component holds. The typed number
 * feeds the customer hook, whose operator and circle code feed the plans hook, while number and
 * operator also feed the purchase. The number step shows as long as the operator is missing, is
 * still being detected or the number is open for a change; after that the plans and the checkout
 * take its place. The hooks run on both screens, so a step back to the number does not throw away
 * their state.
 */
import { useEffect, useState } from 'react';
import { dotted } from '../../kit/dotted.ts';
import { groupedText } from '../../kit/GroupedNumber.tsx';
import type { Recharged } from '../answers.ts';
import { useOperators } from '../number/offered-operators.ts';
import { Checkout } from '../pay/Checkout.tsx';
import { usePurchase } from '../pay/usePurchase.ts';
import { MobileNumberStep } from './MobileNumberStep.tsx';
import { MobilePlanStep } from './MobilePlanStep.tsx';
import { useMobileCustomer } from './useMobileCustomer.ts';
import { useMobilePlans } from './useMobilePlans.ts';

export interface FlowProps {
  onDone: (result: Recharged) => void;
  /** Told whether the flow has the page for itself. */
  onFocus: (focused: boolean) => void;
}

/** The shop types a number; operator, offers and plans come by themselves. */
export function AutoMobileRecharge({ onDone, onFocus }: FlowProps) {
  const [number, setNumber] = useState('');
  /** The number is known but open for a change. */
  const [editing, setEditing] = useState(false);
  const operators = useOperators('MOBILE');
  const customer = useMobileCustomer(number, operators.data ?? []);
  const { operator, circle } = customer;
  const lists = useMobilePlans(number, operator?.operator_id ?? '', customer.circleCode);
  const purchase = usePurchase(number, operator, onDone);

  // The test includes that the operator is defined, which lets the second return below use it
  // without a check of its own.
  const focused = operator !== undefined && !customer.detecting && !editing;
  useEffect(() => {
    onFocus(focused);
    // The cleanup runs on unmount too, so the page gets its usual layout back when the flow goes
    // away while focused.
    return () => onFocus(false);
  }, [focused, onFocus]);

  function changeNumber(next: string) {
    setNumber(next);
    // Without this, another number entered during a change would wait for Continue; now the plans
    // open by themselves as soon as its operator is known.
    setEditing(false);
  }
  if (!focused)
    return (
      <MobileNumberStep
        number={number}
        onNumber={changeNumber}
        editing={editing}
        onContinue={() => setEditing(false)}
        operators={operators}
        customer={customer}
        problem={purchase.payment.problem}
      />
    );
  return (
    <>
      <MobilePlanStep
        number={number}
        operators={operators.data ?? []}
        operator={operator}
        circle={circle}
        onChoose={customer.choose}
        onBack={() => setEditing(true)}
        lists={lists}
        purchase={purchase}
      />
      <Checkout
        kind="MOBILE"
        operator={operator}
        title={`${operator.operator_name} prepaid`}
        about={dotted(groupedText(number), circle)}
        number={number}
        purchase={purchase}
      />
    </>
  );
}
