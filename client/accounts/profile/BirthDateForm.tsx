/*
 * Asks once for a full date of birth, saves it and lets the parent refresh before reporting
 * success through the shared action form.
 */
import { useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { DateField } from '../../kit/DateField.tsx';
import { todayIso } from '../../kit/dates.ts';
import { useAction } from '../../kit/useAction.ts';
import { ActionForm } from './ActionForm.tsx';

/** For the many whose Aadhaar knows only the year. */
export function BirthDateForm({ onSaved }: { onSaved: () => unknown }) {
  const [dob, setDob] = useState('');
  const action = useAction();
  // The order matters: a refused save throws before onSaved, so the parent refreshes only after a
  // stored date, and the success text appears once that refresh has finished.
  const save = async () => {
    await callApi('user', 'add_birth_date', { dob });
    await onSaved();
    return 'Date of birth saved.';
  };
  return (
    <ActionForm action={action} onSubmit={save}>
      <DateField
        label="Date of birth"
        hint="Your Aadhaar tells only the year, and some services need the day. It cannot be changed here later."
        max={todayIso()}
        value={dob}
        onChange={setDob}
      />
      <Button type="submit" busy={action.busy} disabled={!dob}>
        Save date of birth
      </Button>
    </ActionForm>
  );
}
