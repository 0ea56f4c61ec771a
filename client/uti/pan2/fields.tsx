/*
 * Supplies the building blocks of the PAN form, which keep no form values of their own. Each reads
 * its value from the Filling it is given and hands a partial form to `change`; the new value comes
 * back with the next render. Most text passes through `bound` unaltered, while numbers are cut to
 * digits first. The address block also loads the districts that belong to the chosen state.
 */
import type { ComponentProps, ReactNode } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import { all_states } from '../../../contract/indian-states.ts';
import { ADDRESS_LINES, type Pan2Field, type Pan2Form } from '../../../contract/uti.ts';
import { callApiCached } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { type Option, SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { TITLES } from './choices.ts';

/** The form, and how it is changed. */
export interface Filling {
  form: Pan2Form;
  /**
   * Takes only the fields that differ. Fields that depend on each other belong in one call, as
   * state and district do in Place.
   */
  change: (changes: Partial<Pan2Form>) => void;
}

type Named = { of: Filling; field: Pan2Field; label: string };

/**
 * Gives the value and handler pair that a field expects. The components here spread it last, so it
 * wins over props of the same name.
 */
export const bound = ({ form, change }: Filling, field: Pan2Field) => ({
  value: form[field],
  onChange: (value: string) => change({ [field]: value }),
});

export const Section = ({ title, note, children }: { title: string; note?: string; children: ReactNode }) => (
  <Card title={title} note={note}>
    <div className="grid grid-cols-1 items-start gap-3 wide:grid-cols-2">{children}</div>
  </Card>
);

export const Across = ({ children }: { children: ReactNode }) => (
  <div className="grid wide:col-span-2 [&_label]:px-2.5">{children}</div>
);

/**
 * The capitals are only styling and a hint to on-screen keyboards. The form keeps the letters as
 * they were typed, so code that needs capitals has to convert them, as form.ts does for the
 * representative's PAN.
 */
export const Capitals = ({ of, field, label, most = 25 }: Named & { most?: number }) => (
  <TextField
    label={label}
    maxLength={most}
    autoCapitalize="characters"
    className="[&_input]:uppercase"
    {...bound(of, field)}
  />
);

type DigitsProps = Named & { most: number } & Pick<ComponentProps<typeof TextField>, 'hint' | 'error'>;

/**
 * Does without `bound`, because that would store the raw text. What is typed or pasted goes
 * through digits_of with the limit `most` before it reaches the form.
 */
export const Digits = ({ of, field, most, ...rest }: DigitsProps) => (
  <TextField
    {...rest}
    inputMode="numeric"
    value={of.form[field]}
    onChange={(typed) => of.change({ [field]: digits_of(typed, most) })}
  />
);

export const OneOf = ({ of, field, ...rest }: Named & { options: readonly Option[] }) => (
  <SelectField placeholder="Select" {...rest} {...bound(of, field)} />
);

export const Title = ({ of, field }: Omit<Named, 'label'>) => (
  <Across>
    <Choices label="Title" options={TITLES} columns={3} {...bound(of, field)} />
  </Across>
);

/**
 * The prefix picks the person: 'father_' gives father_first_name, and no prefix gives the
 * applicant's own first_name. Only the last name lacks "(optional)", which agrees with the checks
 * in form.ts.
 */
export const Names = ({ of, whose }: { of: Filling; whose: '' | 'father_' | 'mother_' | 'ra_' }) => (
  <>
    <Capitals of={of} field={`${whose}first_name`} label="First name (optional)" />
    <Capitals of={of} field={`${whose}middle_name`} label="Middle name (optional)" />
    <Capitals of={of} field={`${whose}last_name`} label="Last name" />
  </>
);

/**
 * Matched to ADDRESS_LINES by position, so both need the same order and length. The `!` in Place
 * hides a missing label from the type checker.
 */
const LINES = ['Flat / Door / Block', 'Building / Village', 'Road / Street / Post office', 'Area / Locality'];

const STATES = all_states()
  .filter(({ id }) => id !== '99')
  .map(({ id, name }) => ({ value: id, label: name }));

export function Place({ of, whose }: { of: Filling; whose: '' | 'ra_' }) {
  const state = of.form[`${whose}state`];
  // Runs again when the state changes, and makes no call while none is chosen. As long as the
  // answer is stale the select gets no options, so a district of the previous state cannot be
  // picked.
  const districts = useLoad(
    async () => (state ? callApiCached<string[]>('utipan', 'districts', { state, _quiet: true }) : []),
    [state],
  );
  // The state field has its own handler, since a new state must clear the district in the same
  // change. Otherwise 'PUNE' could stay behind under another state and still pass the check for a
  // chosen district.
  return (
    <>
      {ADDRESS_LINES.map((line, at) => (
        <Capitals key={line} of={of} field={`${whose}${line}`} label={LINES[at]!} />
      ))}
      <SelectField
        label="State"
        placeholder="Select"
        options={STATES}
        value={state}
        onChange={(chosen) => of.change({ [`${whose}state`]: chosen, [`${whose}district`]: '' })}
      />
      <div className="grid gap-2">
        <SelectField
          label="District"
          placeholder={state && districts.loading ? 'Loading…' : 'Select'}
          options={districts.stale ? [] : (districts.data ?? [])}
          error={districts.error || undefined}
          {...bound(of, `${whose}district`)}
        />
        {districts.error && (
          <Button kind="plain" size="small" onClick={districts.reload}>
            Load the districts again
          </Button>
        )}
      </div>
      <Digits of={of} field={`${whose}pincode`} label="PIN code" most={6} />
    </>
  );
}
