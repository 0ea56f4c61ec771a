import { useState } from 'react';
import { is_mobile } from '../../../contract/numbers.ts';
import type { TeamMember } from '../../../contract/team.ts';
import { callApiEnvelope } from '../../frame/api.ts';
import { NUMBER_STEP } from '../../frame/unfinished.ts';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { groupedText } from '../../kit/GroupedNumber.tsx';
import { MobileField } from '../../kit/MobileField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { toast } from '../../kit/toast.ts';
import { useCodeCall } from '../../kit/useCodeCall.ts';
import { type Credentials, PinDialog } from '../../paying/PinDialog.tsx';
import { isBlocked, lookOf, mayEnter, nameOf, whyNoSay } from './looks.tsx';
import { type MemberDialog, MemberForm } from './MemberForm.tsx';
import { NsdlRateField } from './NsdlRateField.tsx';
import { useCreateOptions, WITH_HOLDER } from './useTeam.ts';

export function EditMemberDialog(props: MemberDialog) {
  const { member } = props;
  const options = useCreateOptions();
  const code = useCodeCall<Partial<TeamMember>>('update', NUMBER_STEP, { ...WITH_HOLDER, about: member.id });
  const known = { ...member, ...code.sent?.typed };
  const [mobile_no, setMobile] = useState(known.mobile_no ?? '');
  const [email_id, setEmail] = useState(known.email_id ?? '');
  const [p_nsdl, setRate] = useState(known.p_nsdl ?? '');
  // What is not touched here stays as the office or the member has it by now.
  const changes: Partial<TeamMember> = {
    ...(mobile_no !== (member.mobile_no ?? '') && { mobile_no }),
    ...(email_id !== (member.email_id ?? '') && { email_id }),
    ...(p_nsdl !== (member.p_nsdl ?? '') && { p_nsdl }),
  };
  const isNewNumber = 'mobile_no' in changes;
  return (
    <MemberForm
      {...props}
      title={`Edit ${nameOf(member)}`}
      about={lookOf(member.usertype).label}
      save={(credentials, otp_token) =>
        code.call({ user_id: member.id, ...changes, ...credentials }, otp_token, changes)
      }
      code={code}
      confirm={
        // The service says at once what is wrong with half a number.
        (isNewNumber ? is_mobile(mobile_no) : 'email_id' in changes) && {
          title: `Change how ${nameOf(member)} is reached?`,
          note: isNewNumber
            ? `${groupedText(mobile_no)} opens the account from now on.`
            : 'Codes and new passwords go there too, once the address is confirmed in the profile.',
        }
      }
    >
      {!member.has_say && <p className="text-dense text-soft">{whyNoSay(member)}</p>}
      <MobileField
        label="Mobile"
        disabled={!member.has_say}
        value={mobile_no}
        onChange={(typed) => {
          code.forget();
          setMobile(typed);
        }}
      />
      <TextField
        label="Email"
        type="email"
        autoComplete="off"
        disabled={!member.has_say}
        value={email_id}
        onChange={setEmail}
      />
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
  const [usertype, setType] = useState<string>(member.usertype);
  const [team, setTeam] = useState(false);
  // Or a partner would read as a retailer, the first of the list.
  const other = LEVELS.some(({ value }) => value === member.usertype)
    ? []
    : [{ value: member.usertype, label: lookOf(member.usertype).label, disabled: true }];
  return (
    <MemberForm
      {...props}
      title={nameOf(member)}
      about="change status or level"
      save={(credentials) =>
        callApiEnvelope('team', 'set_status', {
          user_id: member.id,
          status,
          usertype,
          ...(team && { team: 1 }),
          ...credentials,
          _quiet: true,
        })
      }
      confirm={
        !mayEnter(member) &&
        status === 'approved' && {
          title: `Let ${nameOf(member)} in again?`,
          note: 'Whoever has the mobile number of this account gets its codes from now on.',
        }
      }
    >
      <SelectField label="Status" options={STATUSES} value={status} onChange={setStatus} />
      {status === 'blocked' && member.team_size > 0 && (
        <Checkbox
          label={
            <>
              Sign out his team too
              <span className="block text-sm text-soft">
                If he has deceived somebody: he may have set up their apps. Those whose mobile number he has
                changed lately must then call the office.
              </span>
            </>
          }
          checked={team}
          onChange={setTeam}
        />
      )}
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
