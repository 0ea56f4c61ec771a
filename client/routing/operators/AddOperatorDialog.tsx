/*
 * A form that creates an operator from a name and a type. For types with a rate of their own it
 * also offers the name used in the plans, which follows the operator's name until somebody edits
 * it.
 */
import { useState } from 'react';
import { has_own_rate, OPERATOR_TYPES, plan_name_of } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

const TYPES = Object.entries(OPERATOR_TYPES).map(([value, label]) => ({ value, label }));

export function AddOperatorDialog({ onClose, onAdded }: { onClose: () => void; onAdded: () => void }) {
  const [name, setName] = useState('');
  const [type, setType] = useState('MOBILE');
  // Null means untouched, so the suggestion from plan_name_of changes as the name is typed. Any
  // edit ends that, and even a field that was emptied stays empty, because ?? gives way only to
  // null.
  const [plan, setPlan] = useState<string | null>(null);
  const { err, busy, run } = useAction();
  const add = () =>
    run(async () => {
      const fields = { operator_name: name.trim(), operator_type: type, _quiet: true };
      // The plan name is sent for every type, including those for which its field is not shown.
      await callAdmin('operator_add', { ...fields, plan_operator_name: plan ?? plan_name_of(name) });
      // Reached only when the server has accepted the operator; a failed call leaves the dialog
      // open with what was typed.
      onAdded();
    });
  return (
    <Sheet
      onClose={onClose}
      title="Add an operator"
      note="It is created ON and listed in every API. Then set its main API, backup and commission type in the list."
    >
      <form
        className="grid gap-4"
        onSubmit={(event) => {
          event.preventDefault();
          // A name of nothing but spaces is not sent.
          if (name.trim()) add();
        }}
      >
        <TextField
          label="Name"
          maxLength={60}
          placeholder="e.g. Airtel Postpaid"
          value={name}
          onChange={setName}
        />
        <SelectField label="Type" value={type} onChange={setType} options={TYPES} />
        {has_own_rate(type) && (
          <TextField
            label="Name in the plans"
            hint="Its rate stands under this name in Plans & rates, and receipts show it."
            maxLength={60}
            value={plan ?? plan_name_of(name)}
            onChange={setPlan}
          />
        )}
        <ErrorBox msg={err} />
        <Button type="submit" busy={busy} disabled={!name.trim()}>
          Add operator
        </Button>
      </form>
    </Sheet>
  );
}
