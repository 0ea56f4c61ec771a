/*
 * Collects the identity numbers, the address and the consent as the last step, then has the flow
 * create the account. Form values and consent live in the flow; only the open policy sheet is
 * local state. PlaceFields shows what is known about the PIN code and writes a chosen area back as
 * the address. Consent can come from the checkbox or from the sheet, and both go through
 * flow.agreeTo.
 */
import { Fingerprint, House, IdCard, MapPin, UsersRound } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { AuthField } from '../signed-out/AuthField.tsx';
import { ProblemCard } from '../signed-out/ProblemCard.tsx';
import { useFirstFocus } from '../signed-out/useFirstFocus.ts';
import { FormField } from './FormField.tsx';
import { faultOf } from './form.ts';
import { PlaceFields } from './PlaceFields.tsx';
import { StepButtons } from './StepButtons.tsx';
import { StepHeading } from './StepHeading.tsx';
import { STATE_CHOICES } from './states.ts';
import { type Policy, TermsSheet } from './TermsSheet.tsx';
import type { Registration } from './useRegistration.ts';

/** Stands at the box that must be ticked; the page's other problems stand at its top. */
const TERMS_MISSING = {
  title: 'Terms not accepted',
  text: 'Please accept the Terms & Conditions and Privacy Policy to continue.',
};

/**
 * Puts a space after four digits only when another digit follows: "123456789012" shows as "1234
 * 5678 9012", with no space at the end. This is for display; the form keeps the value that clean
 * returned.
 */
const inFours = (text: string) => text.replace(/(\d{4})(?=\d)/g, '$1 ');

export function IdentityStep({ flow }: { flow: Registration }) {
  const { form, fill, touched } = flow;
  // Null means that no sheet is open; otherwise it says which of the two policies to show.
  const [policy, setPolicy] = useState<Policy | null>(null);
  const first = useFirstFocus();

  // The browser's own submit would reload the page, so it is stopped first. Progress and problems
  // come back through the flow, not through the promise.
  function onSubmit(event: FormEvent) {
    event.preventDefault();
    void flow.createAccount();
  }

  // The explicit button type matters: inside a form a button submits by default, so opening the
  // terms would try to create the account.
  const policyLink = (page: Policy, name: string) => (
    <button
      type="button"
      onClick={() => setPolicy(page)}
      className="font-semibold text-brand underline-offset-3 hover:underline"
    >
      {name}
    </button>
  );

  // In the PAN field the cut to ten characters comes last, so separators use up no room:
  // "abcde-1234 f" becomes "ABCDE1234F". Cutting first would lose the final letter. The state's
  // error is false before the form is touched and is turned into undefined, as it is when there is
  // no fault. noValidate leaves the messages to the form's own checks.
  return (
    <form onSubmit={onSubmit} noValidate className="grid gap-4">
      <StepHeading title="Identity & address">
        For your KYC, and for services that you activate later. Stored securely.
      </StepHeading>
      <FormField
        ref={first}
        flow={flow}
        name="pan_no"
        label="PAN number"
        icon={IdCard}
        autoCapitalize="characters"
        spellCheck={false}
        clean={(text) =>
          text
            .toUpperCase()
            .replace(/[^A-Z0-9]/g, '')
            .slice(0, 10)
        }
      />
      <FormField
        flow={flow}
        name="uid_no"
        label="Aadhaar number"
        icon={Fingerprint}
        inputMode="numeric"
        clean={(text) => digits_of(text, 12)}
        format={inFours}
      />
      <FormField
        flow={flow}
        name="pin_code"
        label="PIN code"
        icon={MapPin}
        inputMode="numeric"
        clean={(text) => digits_of(text, 6)}
      />
      <SelectField
        label="State"
        placeholder="Select state"
        options={STATE_CHOICES}
        value={form.state}
        onChange={(state) => fill({ state })}
        error={(touched && faultOf(form, 'state')) || undefined}
      />
      <PlaceFields place={flow.place} chooseAddress={(address) => fill({ address })} />
      <FormField
        flow={flow}
        name="address"
        label="Address"
        icon={House}
        placeholder="House no., street, area"
      />
      <AuthField
        label="Referral ID (optional)"
        icon={UsersRound}
        inputMode="numeric"
        value={form.refer_id}
        onChange={(text) => fill({ refer_id: digits_of(text, 20) })}
      />
      <Checkbox
        label={
          <>
            I agree to the {policyLink('terms', 'Terms & Conditions')} and{' '}
            {policyLink('privacy', 'Privacy Policy')}.
          </>
        }
        checked={flow.agree}
        onChange={flow.agreeTo}
      />
      <ProblemCard problem={flow.termsMissing ? TERMS_MISSING : null} />
      <StepButtons onBack={() => flow.go(2)} busy={flow.busy}>
        Create account
      </StepButtons>
      {policy && (
        <TermsSheet
          policy={policy}
          onClose={() => setPolicy(null)}
          onAgree={() => {
            // Agreeing in the sheet ticks the same box as the checkbox, whichever policy was open.
            // Closing it through onClose leaves the consent as it was.
            flow.agreeTo(true);
            setPolicy(null);
          }}
        />
      )}
    </form>
  );
}
