/*
 * Edits the contact data, plan, type and two prices of an account in one form. The inputs write
 * into `edits`, which lies over the account's own values for display and is what gets sent on
 * saving. A new mobile number or email also demands the PIN, and unsaved changes are put to
 * `useUnsaved` before the sheet closes.
 */
import { type FormEvent, useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { MobileField } from '../../kit/MobileField.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { SheetActions } from '../../kit/SheetActions.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { typedDecimal } from '../../kit/typed-decimal.ts';
import { useAction } from '../../kit/useAction.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { TYPE_CHOICES } from './accounts.ts';
import type { ChangeProps } from './changes.ts';
import { usePlanNames } from './usePlanNames.ts';

/**
 * Each name is both a property of the account and a field of 'user_update'. A key added here joins
 * the display values and the check for unsaved changes, but still needs an input in the form.
 */
const FIELDS = ['mobile_no', 'email_id', 'plan_name', 'usertype', 'p_nsdl', 'e_pan_rate'] as const;
type Field = (typeof FIELDS)[number];

export function EditUser({ account, onClose, onDone }: ChangeProps) {
  // A key appears with the first change of its input. One that is typed back to its old value
  // stays in and is sent again, though it no longer counts as new.
  const [edits, setEdits] = useState<Partial<Record<Field, string>>>({});
  // What is not touched here stays as others have it.
  const values = Object.fromEntries(
    FIELDS.map((key) => [key, edits[key] ?? String(account[key] ?? '')]),
  ) as Record<Field, string>;
  const plans = usePlanNames();
  const { err, busy, run } = useAction();

  // Both sides are compared as text, so a price of 70 equals a typed '70', and a null email equals
  // an empty field.
  const isNew = (key: Field) => values[key] !== String(account[key] ?? '');
  const moves = isNew('mobile_no') || isNew('email_id');
  const mayClose = useUnsaved(FIELDS.some(isNew));
  // While a save is running, the sheet stays open and `mayClose` is not even asked.
  const close = () => !busy && mayClose() && onClose();
  const [pin, setPin] = useState('');

  const bind = (key: Field) => ({
    value: values[key],
    onChange: (value: string) => setEdits({ ...edits, [key]: value }),
  });
  // The later onChange replaces the one from `bind`, so a price passes through `typedDecimal`
  // before it is kept.
  const price = (key: Field) => ({
    ...bind(key),
    inputMode: 'decimal' as const,
    onChange: (value: string) => setEdits({ ...edits, [key]: typedDecimal(value) }),
  });

  const save = (event: FormEvent) => {
    // Without this the browser would submit the form by itself and load a page.
    event.preventDefault();
    run(async () => {
      // The PIN goes along as '' when it was never asked for. A failed call skips "Saved." and
      // leaves the error to `run`.
      await callAdmin('user_update', { id: account.id, ...edits, t_pin: pin, _quiet: true });
      onDone('Saved.');
    });
  };

  return (
    <Sheet onClose={close} title="Edit" note={`@${account.username}`} broad>
      <form onSubmit={save} className="grid grid-cols-1 gap-4 wide:grid-cols-2">
        <MobileField label="Mobile" {...bind('mobile_no')} />
        <TextField label="Email" type="email" {...bind('email_id')} />
        <SelectField
          label="Plan"
          placeholder="-"
          options={plans.including(values.plan_name)}
          hint="Prices and commissions of the next orders follow it."
          error={plans.error}
          {...bind('plan_name')}
        />
        <SelectField label="Type" options={TYPE_CHOICES} {...bind('usertype')} />
        <TextField
          label="NSDL PAN price for this user"
          hint="His plan sets all other prices."
          className="wide:col-span-2"
          {...price('p_nsdl')}
        />
        <TextField
          label="PAN 2.0 e-PAN price for this user (0 = price of his plan, minimum 70)"
          className="wide:col-span-2"
          {...price('e_pan_rate')}
        />
        {moves && <PinField value={pin} onChange={setPin} failure={err} />}
        <div className="wide:col-span-2">
          <ErrorBox msg={err} />
        </div>
        <SheetActions busy={busy} onClose={close} className="wide:col-span-2">
          <Button type="submit" busy={busy} disabled={moves && pin.length !== 4}>
            Save changes
          </Button>
        </SheetActions>
      </form>
    </Sheet>
  );
}
