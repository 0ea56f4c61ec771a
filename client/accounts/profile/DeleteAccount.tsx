/*
 * Lets a member ask for the account to be deleted, or shows that such a request is already
 * waiting. The profile decides between the two, so the form does not switch itself off: after
 * sending, it reloads the profile and the parent picks the view again. The request carries the
 * reason and the password, while the tick box merely guards the button.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { callApiEnvelope } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { PasswordField } from '../../kit/PasswordField.tsx';
import { TextArea } from '../../kit/TextArea.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ActionForm } from './ActionForm.tsx';
import type { Shown } from './section.ts';

export const DeleteAccount = ({ profile, reload }: Shown) => (
  <section className="grid grid-cols-1 gap-3 rounded-card bg-card p-4 shadow-card">
    <h2 className="font-semibold text-bad text-lg">Delete my account</h2>
    {profile.leaves ? (
      <p role="status" className="text-dense">
        Your account deletion request has been received. Our team will process it within 7 working days. To
        keep your account, contact{' '}
        <Link to="/user/support" className="font-semibold text-brand underline">
          support
        </Link>
        .
      </p>
    ) : (
      <Request reload={reload} />
    )}
  </section>
);

/**
 * A separate component, so the typed reason and password exist only while the form is shown and
 * are dropped when the notice takes its place.
 */
function Request({ reload }: Pick<Shown, 'reload'>) {
  const [reason, setReason] = useState('');
  const [password, setPassword] = useState('');
  // Not sent to the service. The button needs this tick, a password and a reason with more than
  // spaces in it, though the reason itself is sent as typed.
  const [sure, setSure] = useState(false);
  const action = useAction();
  const send = async () => {
    // The envelope is used here because the success text is the service's own message, which is
    // returned after the reload.
    const { message } = await callApiEnvelope('account', 'delete_request', { password, reason });
    await reload();
    return message;
  };
  return (
    <>
      <p className="text-dense text-soft">
        Send a request to delete your account. Our team processes it within 7 working days. Spend your wallet
        balance before requesting.
      </p>
      <ActionForm action={action} onSubmit={send}>
        <TextArea label="Reason" rows={3} maxLength={300} value={reason} onChange={setReason} />
        <PasswordField label="Your password" value={password} onChange={setPassword} />
        <Checkbox label="I understand this cannot be undone." checked={sure} onChange={setSure} />
        <Button
          type="submit"
          kind="danger"
          busy={action.busy}
          disabled={!sure || !reason.trim() || !password}
        >
          Request deletion
        </Button>
      </ActionForm>
    </>
  );
}
