/*
 * Asks for the customer's number and, except for Google Play, the operator. Neither is stored
 * here: the field, the digit pad and the contact picker report through onNumber, the grid through
 * onOperator, and the parent sends the new values back down. Detection runs beside this and
 * supplies the busy mark and the circle.
 */
import { mobile_in } from '../../../contract/numbers.ts';
import { Card } from '../../kit/Card.tsx';
import { ErrorState } from '../../kit/ErrorState.tsx';
import { mobileAfterPlus } from '../../kit/mobile-number.ts';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import type { useLoad } from '../../kit/useLoad.ts';
import type { Operator } from '../answers.ts';
import type { Kind } from '../kinds.ts';
import { capitalised } from '../mobile/useMobileCustomer.ts';
import { Finding } from '../number/Finding.tsx';
import { DigitPad, NumberField } from '../number/NumberField.tsx';
import { OperatorGrid } from '../number/OperatorGrid.tsx';
import { useContactPicker } from '../number/useContactPicker.tsx';
import type { useClassicOperator } from './useClassicOperator.ts';

interface Props {
  kind: Kind;
  number: string;
  onNumber: (number: string) => void;
  /**
   * Decided by the parent's isComplete; here it only takes the digit pad away once the number is
   * full.
   */
  complete: boolean;
  operators: ReturnType<typeof useLoad<Operator[]>>;
  operator: Operator | undefined;
  onOperator: (operator: string) => void;
  detection: ReturnType<typeof useClassicOperator>;
}

/**
 * Each entry is spread into NumberField as props, so its keys must match that component's. DTH
 * allows 20 characters because one field takes several sorts of ID, while the mobile kinds stop at
 * 10.
 */
const FIELDS = {
  MOBILE: { label: 'Mobile number', prefix: '+91', placeholder: '10 digit number', maxLength: 10 },
  DTH: {
    label: 'Customer ID / VC / registered mobile',
    prefix: 'ID',
    placeholder: 'Customer ID or mobile',
    maxLength: 20,
  },
  GOOGLEPLAY: {
    label: 'Mobile number of the customer',
    prefix: '+91',
    placeholder: '10 digit number',
    maxLength: 10,
  },
};

/** Step 1: for whom. */
export function ClassicNumber({ kind, number, onNumber, complete, operators, operator, ...rest }: Props) {
  const { detection, onOperator } = rest;
  const contacts = useContactPicker(number, onNumber);
  // Shared by the text field and the digit pad, so that both edit the same value under the same
  // length limit.
  const field = { value: number, onChange: onNumber, maxLength: FIELDS[kind].maxLength };
  const circle = capitalised(detection.found?.circle);
  // A DTH number has no fixed length, so the field does not close by itself and detection waits
  // for a tap: "123" shows no button, "1234" does. In the operator section data is tested before
  // error, so a list that is already there stays usable even if an error is set as well.
  return (
    <>
      {kind !== 'GOOGLEPLAY' && <StepTitle step={1}>Number &amp; operator</StepTitle>}
      <NumberField
        {...FIELDS[kind]}
        {...field}
        status={detection.detecting && <Finding />}
        end={kind === 'MOBILE' && contacts.button}
        autoClose={kind !== 'DTH'}
        readWhole={kind === 'DTH' ? mobileAfterPlus : mobile_in}
      />
      {kind === 'MOBILE' && contacts.below}
      {operator && circle && (
        <p className="text-dense text-soft">
          {operator.operator_name} · {circle}
        </p>
      )}
      {kind === 'DTH' && number.length >= 4 && (
        <button
          type="button"
          disabled={detection.detecting}
          onClick={detection.detect}
          className="reach justify-self-start font-semibold text-brand text-dense disabled:text-faint"
        >
          Detect my operator
        </button>
      )}
      {kind !== 'DTH' && !complete && <DigitPad {...field} />}
      {kind !== 'GOOGLEPLAY' && (
        <section aria-label="Operator">
          <p className="mb-1.5 font-medium text-dense text-soft">Operator</p>
          {operators.data ? (
            <OperatorGrid
              operators={operators.data}
              chosen={operator?.operator_id ?? ''}
              onChoose={onOperator}
            />
          ) : operators.error ? (
            <Card>
              <ErrorState msg={operators.error} onRetry={operators.reload} />
            </Card>
          ) : (
            <LoadingBlock />
          )}
        </section>
      )}
    </>
  );
}

/**
 * Also used by ClassicAmount for step 2. The digit is hidden from screen readers, which read just
 * the heading's words.
 */
export const StepTitle = ({ step, children }: { step: number; children: React.ReactNode }) => (
  <h3 className="mt-1 flex items-center gap-2 font-semibold text-lg">
    <span
      aria-hidden
      className="grid size-7 place-items-center rounded-full bg-brand-tint text-brand text-dense"
    >
      {step}
    </span>
    {children}
  </h3>
);
