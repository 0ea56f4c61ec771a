/*
 * Shows the first screen of a mobile recharge. The field, the contact picker, the pad and the
 * recent numbers all report through the same onNumber, and the parent owns the number. From that
 * number and the state of the two lookups the component derives whether to show the finding
 * notice, the choice of an operator by hand or the pad. A fresh number needs no button: the parent
 * leaves this screen once the operator is known.
 */
import { ArrowRight } from 'lucide-react';
import { is_mobile, mobile_in } from '../../../contract/numbers.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import type { useLoad } from '../../kit/useLoad.ts';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import type { Problem } from '../../paying/purchase.ts';
import type { Operator } from '../answers.ts';
import { Finding } from '../number/Finding.tsx';
import { Hero } from '../number/Hero.tsx';
import { MobileHeroArt } from '../number/HeroArt.tsx';
import { NoOperator } from '../number/NoOperator.tsx';
import { DigitPad, NumberField } from '../number/NumberField.tsx';
import { OperatorGrid } from '../number/OperatorGrid.tsx';
import { RecentNumbers } from '../number/RecentNumbers.tsx';
import { useContactPicker } from '../number/useContactPicker.tsx';
import type { useMobileCustomer } from './useMobileCustomer.ts';

interface Props {
  number: string;
  onNumber: (number: string) => void;
  /**
   * True after a step back from the plans. The operator may be known then, so the person leaves
   * with Continue instead of being moved on at once.
   */
  editing: boolean;
  onContinue: () => void;
  operators: ReturnType<typeof useLoad<Operator[]>>;
  customer: ReturnType<typeof useMobileCustomer>;
  problem: Problem | undefined;
}

export function MobileNumberStep({
  number,
  onNumber,
  editing,
  onContinue,
  operators,
  customer,
  problem,
}: Props) {
  const contacts = useContactPicker(number, onNumber);
  const valid = is_mobile(number);
  // Loading the operator list counts as finding too, because a detected operator can only be
  // matched against that list.
  const finding = valid && (customer.detecting || operators.loading);
  // The parent keeps a valid number here, outside editing and detecting, only when no operator
  // matched. Detecting also ends after four seconds without an answer, so the grid can appear
  // while the question is still running. Without a list there would be nothing to choose from, so
  // then the pad stays.
  const unknown = valid && !finding && !editing && operators.data !== null;
  // Shared by the field and the pad, so that both hold the same value and stop at the same ten
  // digits.
  const field = { value: number, onChange: onNumber, maxLength: 10 };
  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3">
      <Hero
        kicker="Prepaid recharge"
        title="Recharge a mobile"
        text="Type the number. We find the operator and show the best plans."
        art={<MobileHeroArt />}
      >
        <OperatorNames />
      </Hero>
      <NumberField
        {...field}
        label="Mobile number"
        status={finding && <Finding />}
        prefix="+91"
        placeholder="Enter 10 digit number"
        readWhole={mobile_in}
        autoClose
        end={contacts.button}
      />
      {contacts.below}
      <PaymentProblem problem={problem} />
      <ErrorBox msg={operators.error} />
      {operators.error && (
        <Button kind="plain" onClick={operators.reload}>
          Try again
        </Button>
      )}
      {unknown ? (
        <section className="grid gap-2">
          <NoOperator {...customer} />
          <OperatorGrid operators={operators.data ?? []} chosen="" onChoose={customer.choose} />
        </section>
      ) : (
        <DigitPad {...field} />
      )}
      {/* Under the pad, whose keys must not move while somebody types. */}
      {number.length === 10 && !valid && <ErrorBox msg="A mobile number starts with 6, 7, 8 or 9." />}
      {editing && valid && !finding && (
        <Button size="large" onClick={onContinue}>
          Continue
          <ArrowRight aria-hidden className="size-5" />
        </Button>
      )}
      <RecentNumbers type="MOBILE" current={number} onPick={onNumber} />
    </div>
  );
}

/**
 * These names are fixed decoration and hidden from screen readers. The operators that can really
 * be chosen come from the loaded list, so a change here affects no recharge.
 */
const OperatorNames = () => (
  <p aria-hidden className="mt-3 hidden gap-4 font-medium text-dense wide:flex">
    {['Jio', 'Airtel', 'Vi', 'BSNL'].map((name) => (
      <span key={name} className="flex items-center gap-1.5">
        <span className="grid size-6 place-items-center rounded-full bg-white/20 text-xs">{name[0]}</span>
        {name}
      </span>
    ))}
  </p>
);
