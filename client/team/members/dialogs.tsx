/*
 * Three dialogs for one member of the team: his contact details and rate, his status and level,
 * and a new password. The first two keep what is typed in local state and pass it to MemberForm as
 * the fields of a named action. The third calls the service itself, from the confirm button. What
 * the viewer may change in the first depends on holdsKeys.
 */
import { useState } from 'react';
import { callApiEnvelope } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import { MobileField } from '../../kit/MobileField.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { holdsKeys, LEVELS, lookOf, nameOf } from './looks.tsx';
import { type MemberDialog, MemberForm } from './MemberForm.tsx';
import { NsdlRateField } from './NsdlRateField.tsx';
import { useCreateOptions } from './useTeam.ts';

export function EditMemberDialog(props: MemberDialog) {
  const { member } = props;
  const { user } = useAuth();
  const options = useCreateOptions();
  // One action serves the form and the PIN field, so the error of a failed save also reaches the
  // place where the PIN is typed.
  const of = useAction();
  // What is not touched here stays as the office or the member has it by now.
  const [edits, setEdits] = useState<{ mobile_no?: string; email_id?: string; p_nsdl?: string }>({});
  const [t_pin, setPin] = useState('');
  // Edits lie over the member, and only an absent key lets his value through. A cleared mobile is
  // '' in edits, so it stays cleared instead of jumping back.
  const { mobile_no, email_id, p_nsdl } = { ...member, ...edits };
  // Compares values, not touched keys: a mobile typed away and back to the same digits asks for no
  // PIN, though its key still goes out with the edits. A change of the rate alone needs no PIN
  // either.
  const moves = mobile_no !== member.mobile_no || email_id !== member.email_id;
  const isOffices = !holdsKeys(user, member);
  return (
    <MemberForm
      {...props}
      title={`Edit ${nameOf(member)}`}
      about={lookOf(member.usertype).label}
      action="update"
      fields={{ ...edits, ...(moves && { t_pin }) }}
      of={of}
      ready={!moves || t_pin.length === 4}
    >
      <MobileField
        label="Mobile"
        disabled={isOffices}
        hint={isOffices ? 'Only the office can change mobile and email.' : ''}
        value={mobile_no ?? ''}
        onChange={(mobile_no) => setEdits({ ...edits, mobile_no })}
      />
      <TextField
        label="Email"
        type="email"
        autoComplete="off"
        disabled={isOffices}
        value={email_id ?? ''}
        onChange={(email_id) => setEdits({ ...edits, email_id })}
      />
      <NsdlRateField
        rate={p_nsdl}
        onChange={(p_nsdl) => setEdits({ ...edits, p_nsdl })}
        mine={options.data?.my_rates.p_nsdl}
      />
      <p className="text-sm text-soft">Your own rate is the minimum. The plan sets all other prices.</p>
      {moves && <PinField value={t_pin} onChange={setPin} failure={of.err} />}
    </MemberForm>
  );
}

const STATUSES = [
  { value: 'approved', label: 'Approved' },
  { value: 'blocked', label: 'Blocked' },
];

export function MemberStatusDialog(props: MemberDialog) {
  const { member } = props;
  const now = member.status.toLowerCase();
  // A status outside the two choices starts as '', which brings the placeholder and leaves the
  // choice open: 'Pending' gives '', while 'Approved' gives 'approved'.
  const [status, setStatus] = useState(STATUSES.some(({ value }) => value === now) ? now : '');
  // The level is sent along with the status even when only one of them was changed.
  const [usertype, setType] = useState<string>(member.usertype);
  return (
    <MemberForm
      {...props}
      title={nameOf(member)}
      about="change status or level"
      action="set_status"
      fields={{ status, usertype }}
      of={useAction()}
    >
      <SelectField
        label="Status"
        required
        {...(!status && { placeholder: 'Choose' })}
        options={STATUSES}
        value={status}
        onChange={setStatus}
      />
      <SelectField
        label="Level"
        options={LEVELS.map((value) => ({ value, label: lookOf(value).label }))}
        value={usertype}
        onChange={setType}
      />
    </MemberForm>
  );
}

export function NewPasswordDialog({ member, onClose }: MemberDialog) {
  const name = nameOf(member);
  // Needs the whole envelope, because the message becomes the error text when no SMS went out.
  // Throwing is what tells the confirm dialog that the attempt failed.
  async function reset() {
    const { results, message } = await callApiEnvelope('team', 'reset_password', {
      user_id: member.id,
      _quiet: true,
    });
    // Nobody knows the new password, so the dialog stays for the next try.
    if (!(results as { sms: boolean }).sms) throw new Error(message);
    toast(`New password sent to ${name} by SMS.`);
  }
  return (
    <ConfirmDialog
      title={`Send a new password to ${name}?`}
      action="Send new password"
      onConfirm={reset}
      onClose={onClose}
    >
      The old password stops working, and {name} is signed out.
    </ConfirmDialog>
  );
}
