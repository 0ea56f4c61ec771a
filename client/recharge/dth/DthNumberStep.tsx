/*
 * Takes the customer ID and gets it to an operator, found or chosen by hand, before the shop can
 * continue. The number, the lookup and the choosing flag belong to the parent; this step derives
 * from them which one of its states to show: too short, finding, found or to be chosen. The
 * button's label follows the same states. A choice goes to the customer hook, which gives back the
 * operator that unlocks the button.
 */
import { ArrowRight } from 'lucide-react';
import { type ComponentProps, useRef } from 'react';
import { flushSync } from 'react-dom';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { mobileAfterPlus } from '../../kit/mobile-number.ts';
import type { useLoad } from '../../kit/useLoad.ts';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import type { Problem } from '../../paying/purchase.ts';
import type { Operator } from '../answers.ts';
import { Finding } from '../number/Finding.tsx';
import { Hero } from '../number/Hero.tsx';
import { DthHeroArt } from '../number/HeroArt.tsx';
import { NoOperator } from '../number/NoOperator.tsx';
import { DigitPad, NumberField } from '../number/NumberField.tsx';
import { OperatorGrid, OperatorLogo } from '../number/OperatorGrid.tsx';
import { RecentNumbers } from '../number/RecentNumbers.tsx';
import type { useDthCustomer } from './useDthCustomer.ts';

interface Props {
  number: string;
  onNumber: (number: string) => void;
  operators: ReturnType<typeof useLoad<Operator[]>>;
  customer: ReturnType<typeof useDthCustomer>;
  /** The operator is known, but the shop wants another. */
  choosing: boolean;
  onChoosing: (choosing: boolean) => void;
  onContinue: () => void;
  problem: Problem | undefined;
}

/** Ids differ in length and are read off a card with pauses: so nothing above or in the number pad ever moves. */
export function DthNumberStep({ number, onNumber, operators, customer, choosing, ...on }: Props) {
  const { operator, longEnough } = customer;
  // A missing operator list counts as finding too, since without it there would be nothing to
  // choose from. Short numbers never count, even while the list loads.
  const finding = longEnough && (customer.detecting || operators.loading);
  // The text field and the digit pad edit the same value, so both get the same limit of 20
  // characters.
  const field = { value: number, onChange: onNumber, maxLength: 20 };
  const next = useRef<HTMLButtonElement>(null);
  /** The keyboard goes on where the choice leads. */
  const choose = (chosen: string) => {
    // React would otherwise apply the choice after this handler, and the button, still disabled
    // without an operator, could not take the focus in the next line. Flushing first brings the
    // enabled button into the page.
    flushSync(() => {
      customer.choose(chosen);
      on.onChoosing(false);
    });
    next.current?.focus();
  };
  // False for a short number and during the search, so it draws nothing then. After that it holds
  // either the operator's row or the grid, and is placed in one of two spots below.
  const found = longEnough && !finding && (
    <Found
      operators={operators.data ?? []}
      operator={operator}
      choosing={choosing}
      onChoosing={on.onChoosing}
      onChoose={choose}
      lookUp={customer}
    />
  );
  /** The choice then comes before the button that waits for it. */
  const toChoose = choosing || !operator;
  // The order keeps the pad still: what comes and goes with typing stands below it. A grid to
  // choose from goes between pad and button, a known operator's row below the button. Just the two
  // error messages can appear above the pad.
  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3">
      <Hero
        kicker="DTH recharge"
        title="Recharge your DTH"
        text="Type the customer ID. We find the operator, then you continue."
        art={<DthHeroArt />}
      />
      <NumberField
        {...field}
        label="Customer ID / VC / mobile number"
        prefix="ID"
        placeholder="Enter your DTH number"
        readWhole={mobileAfterPlus}
      />
      <PaymentProblem problem={on.problem} />
      <ErrorBox msg={operators.error} />
      <DigitPad {...field} />
      {toChoose && found}
      <Button ref={next} size="large" full disabled={!operator} onClick={on.onContinue}>
        {operator ? (
          <>
            Continue with {operator.operator_name}
            <ArrowRight aria-hidden className="size-5 shrink-0" />
          </>
        ) : finding ? (
          'Finding the operator...'
        ) : longEnough ? (
          'Choose the operator'
        ) : (
          'Enter the customer ID'
        )}
      </Button>
      {!longEnough && <RecentNumbers type="DTH" current={number} onPick={onNumber} />}
      {!longEnough && number && (
        <p className="text-dense text-soft">
          Keep typing - the operator and your details appear by themselves.
        </p>
      )}
      {finding && <Finding />}
      {!toChoose && found}
    </div>
  );
}

interface FoundProps extends Pick<Props, 'choosing' | 'onChoosing'> {
  operators: readonly Operator[];
  operator: Operator | undefined;
  onChoose: (operator: string) => void;
  /**
   * Receives the whole customer lookup, of which the notice takes the properties it needs.
   */
  lookUp: ComponentProps<typeof NoOperator>;
}

/** Whoever asked for the choice is in the middle of it. */
const focusChosen = (choice: HTMLElement | null) =>
  choice?.querySelector<HTMLElement>('[aria-pressed=true]')?.focus();

function Found({ operators, operator, choosing, onChoosing, onChoose, lookUp }: FoundProps) {
  // A known operator gets one compact row. Its Change button only sets the choosing flag; the
  // operator stays known and marked in the grid until another is picked.
  if (operator && !choosing)
    return (
      <div className="flex items-center gap-3 rounded-card bg-card px-4 py-2.5 shadow-card">
        <OperatorLogo operator={operator} size={40} />
        <p className="min-w-0 flex-1">
          <b className="block font-semibold">{operator.operator_name}</b>
          <span className="text-dense text-soft">DTH</span>
        </p>
        <Button kind="quiet" size="small" onClick={() => onChoosing(true)}>
          Change
        </Button>
      </div>
    );
  // The ref function is defined outside the component, so it stays the same and React calls it
  // when the section appears or goes, not on each render; an inline one would pull the focus back
  // every time. When no operator is chosen there is no pressed button, and the focus stays in the
  // number field.
  return (
    <section ref={focusChosen} className="grid gap-2">
      {operator ? (
        <p role="status" className="font-medium">
          Choose the operator
        </p>
      ) : (
        <NoOperator {...lookUp} />
      )}
      <OperatorGrid operators={operators} chosen={operator?.operator_id ?? ''} onChoose={onChoose} />
    </section>
  );
}
