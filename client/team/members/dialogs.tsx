import { type ReactNode, useId, useState } from 'react';
import type { TeamMember } from '../../../contract/team.ts';
import { callApiEnvelope } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { MobileField } from '../../kit/MobileField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { type Credentials, PinDialog } from '../../paying/PinDialog.tsx';
import { isBlocked, lookOf, MemberAvatar, nameOf } from './looks.tsx';
import { NsdlRateField } from './NsdlRateField.tsx';
import { callTeam, useCreateOptions } from './useTeam.ts';

export interface MemberDialog {
  member: TeamMember;
  /** The list is out of date. */
  onChange: () => void;
  onClose: () => void;
}

interface FormProps extends MemberDialog {
  title: string;
  about: string;
  action: string;
  fields: object;
  /** What the leader's PIN is asked for, if it is. */
  confirm?: { title: string; note: string } | false;
  children: ReactNode;
}

/** Closes once it is saved; a refusal leaves it open with what was typed. */
function MemberForm({
  member,
  onChange,
  onClose,
  title,
  about,
  action,
  fields,
  confirm,
  children,
}: FormProps) {
  const { err, busy, run } = useAction();
  const form = useId();
  const [asking, setAsking] = useState(false);
  async function save(credentials?: Credentials) {
    await callTeam(action, { user_id: member.id, ...fields, ...credentials });
    toast('User updated.');
    onChange();
    onClose();
  }
  return (
    <Sheet
      icon={<MemberAvatar member={member} />}
      title={title}
      note={`@${member.username} · ${about}`}
      onClose={() => busy || onClose()}
      footer={
        <div className="grid gap-2">
          <ErrorBox msg={err} />
          <Button type="submit" form={form} busy={busy}>
            Save
          </Button>
        </div>
      }
    >
      <form
        id={form}
        className="grid grid-cols-1 gap-3"
        onSubmit={(event) => {
          event.preventDefault();
          if (confirm) setAsking(true);
          else void run(save);
        }}
      >
        {children}
      </form>
      {asking && confirm && (
        <PinDialog
          {...confirm}
          busyTitle="Saving"
          onSubmit={save}
          onFail={(failure) => {
            setAsking(false);
            void run(() => Promise.reject(failure));
          }}
          onClose={() => setAsking(false)}
        />
      )}
    </Sheet>
  );
}

export function EditMemberDialog(props: MemberDialog) {
  const { member } = props;
  const options = useCreateOptions();
  const [mobile_no, setMobile] = useState(member.mobile_no ?? '');
  const [email_id, setEmail] = useState(member.email_id ?? '');
  const [p_nsdl, setRate] = useState(member.p_nsdl ?? '');
  return (
    <MemberForm
      {...props}
      title={`Edit ${nameOf(member)}`}
      about={lookOf(member.usertype).label}
      action="update"
      fields={{ mobile_no, email_id, p_nsdl }}
      confirm={
        (mobile_no !== (member.mobile_no ?? '') || email_id !== (member.email_id ?? '')) && {
          title: `Change how ${nameOf(member)} is reached?`,
          note: 'New passwords and codes will be sent there.',
        }
      }
    >
      <MobileField label="Mobile" value={mobile_no} onChange={setMobile} />
      <TextField label="Email" type="email" autoComplete="off" value={email_id} onChange={setEmail} />
      <NsdlRateField rate={p_nsdl} onChange={setRate} mine={options.data?.my_rates.p_nsdl} />
      <p className="text-sm text-soft">Your own rate is the minimum. The plan sets all other prices.</p>
    </MemberForm>
  );
}

const STATUSES = [
  { value: 'approved', label: 'Approved' },
  { value: 'blocked', label: 'Blocked' },
];
const LEVELS = ['retailer', 'distributor', 'supdistributor'].map((value) => ({
  value,
  label: lookOf(value).label,
}));

export function MemberStatusDialog(props: MemberDialog) {
  const { member } = props;
  const [status, setStatus] = useState(isBlocked(member) ? 'blocked' : 'approved');
  const [usertype, setType] = useState(member.usertype);
  // Or a partner would read as a retailer, the first of the list.
  const other = LEVELS.some(({ value }) => value === member.usertype)
    ? []
    : [{ value: member.usertype, label: lookOf(member.usertype).label, disabled: true }];
  return (
    <MemberForm
      {...props}
      title={nameOf(member)}
      about="change status or level"
      action="set_status"
      fields={{ status, usertype }}
    >
      <SelectField label="Status" options={STATUSES} value={status} onChange={setStatus} />
      <SelectField label="Level" options={[...other, ...LEVELS]} value={usertype} onChange={setType} />
    </MemberForm>
  );
}

export function NewPasswordDialog({ member, onClose }: MemberDialog) {
  const name = nameOf(member);
  async function reset(credentials: Credentials) {
    const { results, message } = await callApiEnvelope('team', 'reset_password', {
      user_id: member.id,
      ...credentials,
      _quiet: true,
    });
    // Nobody knows the new password, so the dialog stays for the next try.
    if (!(results as { sms: boolean }).sms) throw new Error(message);
    toast(`New password sent to ${name} by SMS.`);
    onClose();
  }
  return (
    <PinDialog
      title={`Send a new password to ${name}?`}
      note={`The old password stops working, and ${name} is signed out.`}
      busyTitle="Sending a new password"
      onSubmit={reset}
      onClose={onClose}
    />
  );
}
