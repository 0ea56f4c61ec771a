/*
 * The common frame of the dialogs that edit a member: a sheet with his avatar, the caller's fields
 * and a Save button. The caller keeps the field values and the action state, and this form sends
 * them, then reloads the list and closes.
 */
import { type ReactNode, useId } from 'react';
import type { TeamMember } from '../../../contract/team.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { toast } from '../../kit/toast.ts';
import type { useAction } from '../../kit/useAction.ts';
import { MemberAvatar } from './looks.tsx';
import { callTeam } from './useTeam.ts';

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
  /**
   * Sent along with user_id and spread after it, so a field of that name would replace the
   * member's id.
   */
  fields: object;
  /**
   * Owned by the caller, so it can share the busy state and the error with its own content.
   */
  of: ReturnType<typeof useAction>;
  /**
   * False keeps Save disabled; left out, it counts as true.
   */
  ready?: boolean;
  children: ReactNode;
}

/** Closes once it is saved; a refusal leaves it open with what was typed. */
export function MemberForm(props: FormProps) {
  const { member, onChange, onClose, title, about, action, fields, of, ready = true, children } = props;
  // While busy, a request to close the sheet is ignored, so a refusal still finds the form open to
  // show its message.
  const { err, busy, run } = of;
  // Save stands in the sheet's footer, outside the form element, and submits it through this id.
  const form = useId();
  async function save() {
    await callTeam(action, { user_id: member.id, ...fields });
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
          <Button type="submit" form={form} busy={busy} disabled={!ready}>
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
          void run(save);
        }}
      >
        {children}
      </form>
    </Sheet>
  );
}
