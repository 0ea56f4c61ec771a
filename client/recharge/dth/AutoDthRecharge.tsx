/*
 * Leads a DTH recharge through two steps: the number with its operator, then the plans with the
 * checkout. The number typed here feeds the customer lookup, whose operator feeds the plan lists
 * and the purchase. These hooks sit above both steps, so going back keeps what was loaded, and a
 * payment problem can show on the number step.
 */
import { useEffect, useState } from 'react';
import { dotted } from '../../kit/dotted.ts';
import type { FlowProps } from '../mobile/AutoMobileRecharge.tsx';
import { useOperators } from '../number/offered-operators.ts';
import { Checkout } from '../pay/Checkout.tsx';
import { usePurchase } from '../pay/usePurchase.ts';
import { cleanProviderValue } from './customer-words.ts';
import { DthNumberStep } from './DthNumberStep.tsx';
import { DthPlanStep } from './DthPlanStep.tsx';
import { useDthCustomer } from './useDthCustomer.ts';
import { useDthPlans } from './useDthPlans.ts';

/** "Tata Sky DTH", and "Airtel DTH" as it is. */
const dthName = (operator: string) => (/\bdth$/i.test(operator) ? operator : `${operator} DTH`);

/** The shop types a customer's id; operator, details, plans and offers come by themselves. */
export function AutoDthRecharge({ onDone, onFocus }: FlowProps) {
  const [number, setNumber] = useState('');
  // Set by the button alone: a found operator does not move the shop on by itself.
  const [continued, setContinued] = useState(false);
  const [choosing, setChoosing] = useState(false);
  const operators = useOperators('DTH');
  const customer = useDthCustomer(number, operators.data ?? []);
  const { operator, details } = customer;
  const lists = useDthPlans(number, operator?.operator_id ?? '');
  const purchase = usePurchase(number, operator, onDone);

  // Both are needed, so losing the operator leads back to the number step. The parent hears of
  // each change, and the cleanup reports false when the flow goes away.
  const focused = continued && operator !== undefined;
  useEffect(() => {
    onFocus(focused);
    return () => onFocus(false);
  }, [focused, onFocus]);

  if (!focused)
    return (
      <DthNumberStep
        number={number}
        onNumber={(next) => {
          setNumber(next);
          // Without this reset, a new number would jump to the plans as soon as its operator is
          // found.
          setContinued(false);
          setChoosing(false);
        }}
        operators={operators}
        customer={customer}
        choosing={choosing}
        onChoosing={setChoosing}
        onContinue={() => setContinued(true)}
        problem={purchase.payment.problem}
      />
    );
  const title = dthName(operator.operator_name);
  const about = dotted(cleanProviderValue(details.info?.customer_name), number);
  return (
    <>
      <DthPlanStep
        number={number}
        operator={operator}
        title={title}
        details={details}
        lists={lists}
        purchase={purchase}
        onBack={() => setContinued(false)}
        onChangeOperator={() => {
          // Opens the number step with the operator grid showing instead of the operator already
          // known.
          setChoosing(true);
          setContinued(false);
        }}
      />
      <Checkout
        kind="DTH"
        operator={operator}
        title={title}
        about={about}
        number={number}
        purchase={purchase}
      />
    </>
  );
}
