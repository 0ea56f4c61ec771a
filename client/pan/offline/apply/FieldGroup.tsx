/*
 * Draws a group of form fields from their descriptions. FieldGroup walks through fieldsOf(group),
 * and Control picks a date, list or text field for each. Values, options and errors come from the
 * shared Filling, and edits go back through its change, so nothing is stored here.
 */
import { cx } from '../../../kit/cx.ts';
import { DateField } from '../../../kit/DateField.tsx';
import { todayIso } from '../../../kit/dates.ts';
import { type Option, SelectField } from '../../../kit/SelectField.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import { placeOf } from './checklist.ts';
import { type Field, type Form, fieldsOf, type Group, type List } from './fields.ts';

/** What every part of the form works on. */
export interface Filling {
  form: Form;
  /**
   * Takes just the fields that change, not the whole form; Control sends one at a time.
   */
  change: (changes: Form) => void;
  lists: Record<List, readonly Option[]>;
  /** Why a field is red; nothing before the first try. */
  errorOf: (name: string) => string | undefined;
}

/**
 * The star is drawn by CSS after whatever label lies inside, so the field components need not know
 * of it.
 */
const STAR = "[&_label]:after:text-bad [&_label]:after:ml-1 [&_label]:after:content-['*']";

export const FieldGroup = ({ group, of, short }: { group: Group; of: Filling; short?: boolean }) => (
  <div className={cx('grid gap-3', short ? 'grid-cols-2 wide:grid-cols-4' : 'grid-cols-1 wide:grid-cols-2')}>
    {fieldsOf(group).map(([name, field]) => (
      <div key={name} id={placeOf(name)} className={field.needs && STAR}>
        <Control name={name} field={field} of={of} />
      </div>
    ))}
  </div>
);

function Control({ name, field, of }: { name: string; field: Field; of: Filling }) {
  // typed receives the new text and the old value and returns what is to be kept. Without it the
  // text is kept as entered.
  const { label, typed = (text) => text, keys, example, list } = field;
  const value = of.form[name] ?? '';
  const common = {
    label,
    value,
    error: of.errorOf(name),
    onChange: (text: string) => of.change({ [name]: typed(text, value) }),
  };
  // The date of birth is known by its name, ahead of the test for a list, and has today as its
  // latest day.
  if (name === 'dob') return <DateField {...common} max={todayIso()} />;
  if (list) return <SelectField {...common} name={name} placeholder="Select" options={of.lists[list]} />;
  return (
    <TextField
      {...common}
      name={name}
      inputMode={keys}
      placeholder={example}
      // With capitals from the keyboard the text is not rewritten under the finger.
      autoCapitalize={keys ? 'none' : 'characters'}
      spellCheck={false}
      required={Boolean(field.needs)}
    />
  );
}
