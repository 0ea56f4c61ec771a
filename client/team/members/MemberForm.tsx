import { type ReactNode, useId, useState } from 'react';
import type { TeamMember } from '../../../contract/team.ts';
import { failedWith } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { SentCodeField } from '../../kit/SentCodeField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { type CodeCall, MaybeDone } from '../../kit/useCodeCall.ts';
import { type Credentials, PinDialog } from '../../paying/PinDialog.tsx';
import { MemberAvatar } from './looks.tsx';

export interface MemberDialog {
  member: TeamMember;
  /** The list is out of date. */
  onChange: () => void;
  onClose: () => void;
}

interface FormProps extends MemberDialog {
  title: string;
  about: string;
  /** Gives nothing while a code is on its way to a new number. */
  save: (credentials?: Credentials, otp_token?: string) => Promise<unknown>;
  code?: CodeCall;
  /** What the leader's PIN is asked for, if it is. */
  confirm?: { title: string; note: string } | false;
  children: ReactNode;
}

/** Closes once it is saved; a refusal leaves it open with what was typed. */
export function MemberForm({
  member,
  onChange,
  onClose,
  title,
  about,
  save,
  code,
  confirm,
  children,
}: FormProps) {
  const { err, busy, run } = useAction();
  const form = useId();
  const [asking, setAsking] = useState(false);
  // With the code it is the same change, which takes the PIN once.
  const [confirmed, setConfirmed] = useState<Credentials>();
  async function change(credentials?: Credentials, otp_token?: string) {
    const done = await save(credentials, otp_token).catch((failure) => {
      if (failure instanceof MaybeDone) onChange();
      setConfirmed(failedWith(failure, 'BAD_OTP') ? credentials : undefined);
      throw failure;
    });
    setAsking(false);
    if (!done) return setConfirmed(credentials);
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
          <Button type="submit" form={form} busy={busy} disabled={code?.ready === false}>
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
          if (confirm && !confirmed) setAsking(true);
          else void run(() => change(confirmed));
        }}
      >
        {children}
        {code?.sent && (
          <>
            <SentCodeField of={code} />
            <Button
              kind="plain"
              disabled={busy}
              // Without the PIN the form begins anew.
              onClick={() => (confirmed ? run(() => change(confirmed, '')) : code.forget())}
            >
              Send another code
            </Button>
          </>
        )}
      </form>
      {asking && confirm && (
        <PinDialog
          {...confirm}
          busyTitle="Saving"
          onSubmit={change}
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
