/*
 * Lays out the written application as numbered cards. The form and its change function arrive
 * together in one Filling, which goes on to each FieldGroup, while the two-way choices are drawn
 * here and write through that same change function. No form value is kept in this component, so an
 * edit goes up to the caller and comes back as a new form. Which parent groups appear is decided
 * by asksFor, and the guardian card by isMinor, so changing the date of birth can add or remove
 * that card.
 */
import { ExternalLink } from 'lucide-react';
import { openPaymentPage } from '../../../frame/payment-page.ts';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { Checkbox } from '../../../kit/Checkbox.tsx';
import { Choices } from '../../../kit/Choices.tsx';
import { FieldGroup, type Filling } from './FieldGroup.tsx';
import { asksFor, type Form, isMinor } from './fields.ts';

interface Props {
  of: Filling;
  /**
   * Shows the existing PAN group. It is also passed to asksFor, which ignores it for the two
   * parent groups.
   */
  correction: boolean;
  /**
   * Opened by the AO code button; when it is empty the button is left out.
   */
  aoHelp: string;
  /**
   * While true, the fieldset disables the guardian address inputs. The tick box itself is disabled
   * only when address1 is empty and the box is not ticked, so a tick can still be taken back after
   * the applicant's address was emptied.
   */
  sameAddress: boolean;
  onSameAddress: (same: boolean) => void;
}

const STACK = 'grid grid-cols-1 gap-3';

/** The written part of the application, in the order of the paper form. */
export function Sections({ of, correction, aoHelp, sameAddress, onSameAddress }: Props) {
  const { form, change } = of;
  // The keys of options are the values stored in the form and the words are only shown, so
  // rewording is harmless but changing a key changes the stored value.
  const choose = (name: string, label: string, options: Form) => (
    <Choices
      label={label}
      columns={2}
      value={form[name] ?? ''}
      onChange={(value) => change({ [name]: value })}
      options={Object.entries(options).map(([value, words]) => ({ value, label: words }))}
    />
  );
  // Fills blanks only: with verifier_name empty and aadhaar_name 'ASHA ROY' the declaration gets
  // 'ASHA ROY', while a name already typed stays.
  const fillDeclaration = () =>
    change({
      verifier_name: form.verifier_name || (form.aadhaar_name ?? ''),
      verification_place: form.verification_place || (form.district ?? ''),
    });
  return (
    <>
      <Card title="1. Card">
        <div className={STACK}>
          {choose('mode', 'Card type', { 'Physical PAN Card': 'Physical card', 'e-PAN Card': 'e-PAN (PDF)' })}
          {correction && <FieldGroup group="existing" of={of} />}
        </div>
      </Card>
      <Card title="2. Applicant">
        <FieldGroup group="applicant" of={of} />
      </Card>
      <Card title="3. Parents">
        <div className={STACK}>
          {choose('single_parent', 'The application names', { N: 'Both parents', Y: 'Single parent' })}
          {form.single_parent === 'Y' &&
            choose('single_parent_select', 'The single parent is', { Father: 'Father', Mother: 'Mother' })}
          {asksFor('father', form, correction) && <FieldGroup group="father" of={of} />}
          {asksFor('mother', form, correction) && <FieldGroup group="mother" of={of} />}
        </div>
      </Card>
      <Card title="4. Address">
        <FieldGroup group="address" of={of} />
      </Card>
      <Card
        title="5. AO code"
        note="Find the AO code of your city on the Income Tax list, then type its four parts here. For salary or business income choose the office address, otherwise the residence address. Army: PNE / W / 55 / 3, Air Force: DEL / W / 72 / 2."
      >
        {aoHelp && (
          <Button kind="plain" icon={ExternalLink} className="mb-3" onClick={() => openPaymentPage(aoHelp)}>
            Find my AO code
          </Button>
        )}
        <FieldGroup short group="ao" of={of} />
      </Card>
      <Card title="6. Proofs and declaration">
        <FieldGroup group="proofs" of={of} />
        <Button kind="plain" className="my-3" onClick={fillDeclaration}>
          Fill from applicant
        </Button>
        <FieldGroup group="declaration" of={of} />
      </Card>
      {isMinor(form) && (
        <Card title="7. Guardian (applicant is a minor)">
          <div className={STACK}>
            <FieldGroup group="guardian" of={of} />
            <Checkbox
              label={`Same as applicant's address${form.address1 ? '' : " (fill the applicant's address first)"}`}
              disabled={!form.address1 && !sameAddress}
              checked={sameAddress}
              onChange={onSameAddress}
            />
            <fieldset disabled={sameAddress} className="min-w-0">
              <FieldGroup group="guardianAddress" of={of} />
            </fieldset>
            <FieldGroup group="guardianPapers" of={of} />
          </div>
        </Card>
      )}
    </>
  );
}
