/*
 * Creates an employee or edits an existing one in a PIN sheet; whether employee is given decides
 * which. Text fields run through useEdits, and the ticked rights are kept beside them, so that
 * only differences are sent. An update ends with a plain onDone, while a creation passes the new
 * sign-in details on to it. For an existing employee the block and reset actions stand above the
 * fields and share the limits and rights that are not saved yet.
 */
import { useState } from 'react';
import { type Employee, type SignInDetails, USUAL_PROC_CAP } from '../../../contract/staff.ts';
import { MobileField } from '../../kit/MobileField.tsx';
import { NumberField } from '../../kit/NumberField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { usePinSave } from '../../office/usePinSave.ts';
import { PinFormSheet } from '../settings/PinFormSheet.tsx';
import { useEdits } from '../settings/useEdits.ts';
import { EmployeeAccess } from './EmployeeAccess.tsx';
import { Rights } from './Rights.tsx';

interface Props {
  /** None for a new one. */
  employee: Employee | undefined;
  catalog: Record<string, string>;
  onDone: (details?: SignInDetails) => Promise<void>;
  onClose: () => void;
}

export function EmployeeSheet({ employee, catalog, onDone, onClose }: Props) {
  const held = employee?.perms ?? [];
  // The rights are read at the first render only, and typed texts live on in the same way. The
  // sheet must be mounted anew for another employee.
  const [perms, setPerms] = useState(held);
  // All values are strings because useEdits compares text with text. The usual limit stands in for
  // a missing one and counts as stored, so left alone it is not sent. The name has no stored
  // value, so any typed name is a change.
  const { field, count, changes } = useEdits({
    proc_cap: String(employee?.proc_cap ?? USUAL_PROC_CAP),
    ip_list: employee?.ip_list ?? '',
    mobile_no: employee?.mobile_no ?? '',
    email_id: employee?.email_id ?? '',
  });
  const saving = usePinSave();
  // What remains in limits is the daily limit and the IP list, each present only if it was
  // changed.
  const { owner_name = '', mobile_no = '', email_id = '', ...limits } = changes;
  // Sorted copies are compared, so order does not matter: a right that is ticked off and on again
  // is no change. toSorted leaves the state and the prop untouched.
  const ticked = perms.toSorted().join() !== held.toSorted().join();
  // The rest stays as it is: a right that was taken back elsewhere must not return with a new number.
  const terms = { ...limits, ...(ticked && { perms }) };
  // Used for a new employee only. The name and the e-mail lose outer spaces before they are tested
  // and sent.
  const person = { owner_name: owner_name.trim(), mobile_no, email_id: email_id.trim() };
  const named = person.owner_name !== '' && mobile_no.length === 10 && email_id.includes('@');
  // The update wraps onDone so that the server's answer is not passed on as sign-in details. The
  // creation hands it over directly, because its answer is exactly those details.
  const save = () =>
    employee
      ? saving.save('staff_update', { id: employee.id, ...changes, ...terms }, () => onDone())
      : saving.save<SignInDetails>('staff_create', { ...person, ...terms }, onDone);

  return (
    <PinFormSheet
      title={employee ? `Manage ${employee.owner_name}` : 'New employee'}
      note={employee && `${employee.username} · ${employee.mobile_no}`}
      of={saving}
      action={employee ? 'Save' : 'Create employee'}
      ready={Boolean(employee) || named}
      edited={count > 0 || ticked}
      onSave={save}
      onClose={onClose}
    >
      {employee && (
        <EmployeeAccess
          employee={employee}
          terms={terms}
          busy={saving.busy}
          moves={'mobile_no' in changes || 'email_id' in changes}
          onDone={onDone}
        />
      )}
      <div className="grid grid-cols-1 gap-3 wide:grid-cols-3">
        {!employee && <TextField label="Name" maxLength={80} autoComplete="off" {...field('owner_name')} />}
        <MobileField label="Mobile (OTP goes here)" {...field('mobile_no')} />
        <TextField label="E-mail" type="email" autoComplete="off" {...field('email_id')} />
      </div>
      <Rights catalog={catalog} held={perms} onChange={setPerms} />
      <div className="grid grid-cols-1 items-end gap-3 wide:grid-cols-2">
        <NumberField
          label="Daily limit: NSDL Offline processing (forms that cost us a fee)"
          form="digits"
          maxLength={6}
          placeholder={String(USUAL_PROC_CAP)}
          hint={
            /^0+$/.test(field('proc_cap').value) &&
            'One a day stays allowed. To end it, take the tick out above.'
          }
          {...field('proc_cap')}
        />
        <TextField
          label="Allowed IP addresses (comma separated, empty = anywhere)"
          placeholder="e.g. 203.0.113.9"
          maxLength={500}
          autoComplete="off"
          {...field('ip_list')}
        />
      </div>
    </PinFormSheet>
  );
}
