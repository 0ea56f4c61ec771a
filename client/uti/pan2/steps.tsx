/*
 * Draws the four steps of the PAN application, one component for each. They keep no state: every
 * field reads from the Filling `of` and writes back through it, so the values outlast a change of
 * step as long as the caller keeps the form. The date of birth decides what is shown further on,
 * namely the representative's section in the address step and the capacities offered in the last.
 * The hints here only inform; `problemOf` in form.ts judges whether a step is complete.
 */
import { valid_aadhaar } from '../../../contract/numbers.ts';
import { type Pan2Status, PLACE_FIELDS } from '../../../contract/uti.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { DateField } from '../../kit/DateField.tsx';
import { todayIso } from '../../kit/dates.ts';
import { formatMoney } from '../../kit/format.ts';
import { MobileField } from '../../kit/MobileField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { ADDRESS_PROOFS, BIRTH_PROOFS, CAPACITIES, IDENTITY_PROOFS, INCOMES } from './choices.ts';
import {
  Across,
  bound,
  Capitals,
  Digits,
  type Filling,
  Names,
  OneOf,
  Place,
  Section,
  Title,
} from './fields.tsx';
import { ageOf, isMinor } from './form.ts';

const GENDERS = ['Male', 'Female', 'Transgender'].map((value) => ({ value, label: value }));

/**
 * Zero and text that is not a number both read as "price not set", so a missing price is not shown
 * as a free card.
 */
const costs = (price: string) => (Number(price) > 0 ? formatMoney(price) : 'price not set');

function ageHint(age: number | undefined) {
  // Future dates get no hint. Age 0 does get one, because an infant needs a representative as
  // well.
  if (age === undefined || age < 0) return undefined;
  return age < 18 ? "Under 18: a representative's details are asked in step 3" : `Age ${age} years`;
}

export function ApplicantStep({ of, prices }: { of: Filling; prices: Pan2Status }) {
  // The Aadhaar error waits for all 12 digits, so nobody is told off while still typing. The
  // approving hint appears as soon as the number is valid.
  const { aadhaar_number: aadhaar, dob } = of.form;
  // Both cards can be chosen even when one has no price; the price check of the last step then
  // holds the application back. EMPTY_FORM starts with 'P'.
  const cards = [
    { value: 'P', label: 'Physical PAN', note: `Card by post · ${costs(prices.paper_pan_rate)}` },
    { value: 'E', label: 'e-PAN', note: `Digital PAN · ${costs(prices.epan_rate)}` },
  ];
  return (
    <>
      <Card>
        <Choices label="Card type" options={cards} columns={2} {...bound(of, 'app_mode')} />
      </Card>
      <Section title="Applicant">
        <Title of={of} field="title" />
        <Names of={of} whose="" />
        <DateField label="Date of birth" max={todayIso()} hint={ageHint(ageOf(dob))} {...bound(of, 'dob')} />
        <Across>
          <Choices label="Gender" options={GENDERS} columns={3} {...bound(of, 'gender')} />
        </Across>
        <Digits
          of={of}
          field="aadhaar_number"
          label="Aadhaar number"
          most={12}
          hint={valid_aadhaar(aadhaar) ? 'Aadhaar number looks right' : undefined}
          error={aadhaar.length === 12 && !valid_aadhaar(aadhaar) ? 'This number is not valid' : undefined}
        />
        <Capitals of={of} field="aadhaar_name" label="Name as on Aadhaar" most={60} />
        <MobileField label="Mobile" {...bound(of, 'mobile')} />
        <TextField label="Email" type="email" maxLength={80} {...bound(of, 'email')} />
      </Section>
    </>
  );
}

export const ParentsStep = ({ of }: { of: Filling }) => (
  <>
    <Section title="Father's name">
      <Names of={of} whose="father_" />
    </Section>
    <Section title="Mother's name">
      <Names of={of} whose="mother_" />
    </Section>
  </>
);

/**
 * Copies once, at the click, and later edits to the applicant's address do not follow. Everything
 * goes in a single change, so state and district arrive together, without the clearing that Place
 * does when a state is picked by hand. Blank fields are copied too and overwrite what the
 * representative's address held.
 */
const sameAddress = ({ form, change }: Filling) =>
  change(Object.fromEntries(PLACE_FIELDS.map((field) => [`ra_${field}`, form[field]])));

/**
 * The second section is there only for a minor. Hiding it does not clear its values; asSent drops
 * them for an adult. Both Place blocks load their own districts, so the two addresses may lie in
 * different states.
 */
export const AddressStep = ({ of }: { of: Filling }) => (
  <>
    <Section title="Residence address">
      <Place of={of} whose="" />
    </Section>
    {isMinor(of.form) && (
      <Section
        title="Representative assessee (applicant is under 18)"
        note="A parent or guardian signs for the child. Fill in their details."
      >
        <Title of={of} field="ra_title" />
        <Names of={of} whose="ra_" />
        <Across>
          <Button kind="plain" onClick={() => sameAddress(of)}>
            Same address as applicant
          </Button>
        </Across>
        <Place of={of} whose="ra_" />
        <OneOf of={of} field="ra_identity_proof" label="Identity proof" options={IDENTITY_PROOFS} />
        <OneOf of={of} field="ra_address_proof" label="Address proof" options={ADDRESS_PROOFS} />
        <Digits of={of} field="ra_aadhaar" label="Aadhaar (optional)" most={12} />
        <Capitals of={of} field="ra_pan" label="PAN (optional)" most={10} />
      </Section>
    )}
  </>
);

/**
 * A minor is offered only the second capacity, 'Representative assessee', which is also the one
 * `changed` sets from the date of birth. An adult may choose either. The proofs picked here are
 * codes, and the lists for identity, address and birth number the same document differently, so
 * each field needs its own list.
 */
export const ProofsStep = ({ of }: { of: Filling }) => (
  <>
    <Section title="Documents you will upload">
      <OneOf of={of} field="identity_proof" label="Proof of identity" options={IDENTITY_PROOFS} />
      <OneOf of={of} field="address_proof" label="Proof of address" options={ADDRESS_PROOFS} />
      <OneOf of={of} field="dob_proof" label="Proof of date of birth" options={BIRTH_PROOFS} />
      <OneOf of={of} field="income_source" label="Source of income" options={INCOMES} />
    </Section>
    <Section title="Declaration">
      <SelectField
        label="Capacity"
        options={CAPACITIES.slice(isMinor(of.form) ? 1 : 0)}
        {...bound(of, 'capacity')}
      />
      <Capitals of={of} field="verifier_name" label="Verifier name" most={60} />
      <Capitals of={of} field="verification_place" label="Verification place" most={60} />
    </Section>
  </>
);
