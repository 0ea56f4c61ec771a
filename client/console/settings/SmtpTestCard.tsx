/*
 * Sends a test e-mail to a typed address and shows what the mail server answered. The request runs
 * inside useAction, which supplies the busy flag and the outcome, while the raw reply is kept
 * separately. That way the reply can be read after a failure too.
 */
import { useState } from 'react';
import { Card } from '../../kit/Card.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { Wire } from '../../kit/Wire.tsx';
import { callAdminEnvelope } from '../../shell/callAdmin.ts';
import { OneLineForm } from './OneLineForm.tsx';

export function SmtpTestCard() {
  const [to, setTo] = useState('');
  const [reply, setReply] = useState('');
  const { err, ok, busy, run } = useAction();
  const send = () =>
    run(async () => {
      // Clears the reply of the last test, so it cannot be taken for the answer to this one.
      setReply('');
      const { message, results } = await callAdminEnvelope('mail_test', { to, _quiet: true });
      setReply(JSON.stringify(results));
      // The reply is stored before this throw, so it stays on view. An answer that arrives can
      // still report a failed mail in its own ok, and throwing turns that into an error instead of
      // a success message.
      if (!(results as { ok: boolean }).ok) throw new Error(message);
      return message;
    });
  return (
    <Card
      title="Test e-mail (SMTP)"
      aria-label="Test e-mail (SMTP)"
      note="Sends a real e-mail now and shows the exact reply of the mail server."
    >
      <div className="grid grid-cols-1 gap-3">
        <OneLineForm action="Send test" ready={to.trim() !== ''} busy={busy} onSend={send}>
          <TextField label="E-mail" type="email" placeholder="name@example.com" value={to} onChange={setTo} />
        </OneLineForm>
        <Outcome err={err} ok={ok} />
        {reply && <Wire text={reply} />}
      </div>
    </Card>
  );
}
