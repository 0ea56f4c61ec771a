/*
 * Sends one message to a chosen user type or to typed addresses. The Send button first runs
 * gather, which only collects addresses and opens the dialog; confirming runs send with that same
 * array, so the list mailed is the one whose size was confirmed. send works through it in batches,
 * one after another, and can put addresses that still need the mail into the typed field. That
 * field has precedence over the user type, so the next Send goes to those alone.
 */
import { Send } from 'lucide-react';
import { useState } from 'react';
import { LONGEST, MAILS_AT_ONCE } from '../../contract/messages.ts';
import { Bar } from '../kit/Bar.tsx';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { ConfirmDialog } from '../kit/ConfirmDialog.tsx';
import { ErrorBox, SuccessBox } from '../kit/MessageBox.tsx';
import { SelectField } from '../kit/SelectField.tsx';
import { TextArea } from '../kit/TextArea.tsx';
import { TextField } from '../kit/TextField.tsx';
import { useAction } from '../kit/useAction.ts';
import { useUnsaved } from '../kit/useUnsaved.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { addressesIn, fitted } from './typing.ts';

const USER_TYPES = [
  { value: '', label: 'All users' },
  { value: 'retailer', label: 'Retailers' },
  { value: 'distributor', label: 'Distributors' },
  { value: 'supdistributor', label: 'Super distributors' },
  { value: 'wluser', label: 'White label' },
  { value: 'apipartner', label: 'API partners' },
];

/**
 * The answer for one batch: how many were sent and which addresses failed. send adds both up over
 * the batches.
 */
type Mailed = { sent: number; failed: string[] };

/** One plain e-mail to many, a batch at a time. */
export default function AdminMail() {
  const [usertype, setUsertype] = useState('');
  const [typed, setTyped] = useState('');
  const [subject, setSubject] = useState('');
  const [message, setMessage] = useState('');
  // Holds the gathered addresses while the dialog is open; null means that it is closed.
  const [asked, setAsked] = useState<string[] | null>(null);
  const [progress, setProgress] = useState<{ upTo: number; all: number } | null>(null);
  const { err, ok, busy, run } = useAction();
  // It is this page that sends the next batch.
  useUnsaved((busy && progress !== null) || (message.trim() !== '' && !ok));

  // Text of nothing but spaces counts as not typed, and the user type then decides, with its empty
  // value meaning all users.
  async function gather() {
    const addresses = typed.trim()
      ? addressesIn(typed)
      : await callAdmin<string[]>('mail_audience', { usertype, _quiet: true });
    // Thrown before asked is set, so no dialog opens for zero addresses.
    if (addresses.length === 0) throw new Error('There is nobody to send to.');
    setAsked(addresses);
  }

  async function send(addresses: string[]) {
    let sent = 0;
    const failed: string[] = [];
    // If MAILS_AT_ONCE were 50, 120 addresses would go out as indexes 0 to 49, 50 to 99 and 100 to
    // 119, since slice stops at the end of the array.
    for (let from = 0; from < addresses.length; from += MAILS_AT_ONCE) {
      const emails = addresses.slice(from, from + MAILS_AT_ONCE);
      // Set before the call, so it includes the batch under way: 50, 100 and 120 in that example.
      setProgress({ upTo: from + emails.length, all: addresses.length });
      window.dispatchEvent(new Event('kavro:working'));
      const batch = await callAdmin<Mailed>('bulk_mail', { subject, message, emails, _quiet: true }).catch(
        (failure: Error) => {
          // No earlier batch has gone out at this point, so the plain failure passes on and the
          // choice of recipients stays as it was.
          if (from === 0) throw failure;
          // Who sends again must not mail the first ones twice.
          setTyped(addresses.slice(from).join(', '));
          throw new Error(`${failure.message} ${sent} were sent. The addresses that are left stand above.`);
        },
      );
      sent += batch.sent;
      // Single addresses that fail do not stop the loop; they are gathered for the end.
      failed.push(...batch.failed);
    }
    // Comes before the check for failures, so the progress line disappears in both endings.
    setProgress(null);
    // Partial success ends as an error that carries both counts. With 117 sent and 3 failed, the
    // field then holds just those 3, so another Send does not mail the 117 again.
    if (failed.length > 0) {
      setTyped(failed.join(', '));
      throw new Error(`${sent} sent, ${failed.length} failed. The addresses that failed stand above.`);
    }
    return `Done: ${sent} sent.`;
  }

  return (
    <Card
      title="Send an e-mail"
      note="Goes through the SMTP settings of the site. Plain text only; line breaks are kept."
      className="max-w-3xl"
    >
      <div className="grid grid-cols-1 gap-4">
        <SelectField
          label="To (everyone approved of this type)"
          options={USER_TYPES}
          disabled={typed.trim() !== ''}
          value={usertype}
          onChange={setUsertype}
        />
        <TextArea
          label="...or only these e-mails (comma separated)"
          placeholder="asha@example.in, ravi@example.in"
          className="[&>textarea]:max-h-36 [&>textarea]:min-h-12"
          value={typed}
          onChange={setTyped}
        />
        <TextField
          label="Subject"
          value={subject}
          onChange={(text) => setSubject(fitted(text, LONGEST.subject))}
        />
        <TextArea
          label="Message"
          className="[&>textarea]:min-h-48"
          maxLength={LONGEST.mail}
          value={message}
          onChange={setMessage}
        />
        <Button
          icon={Send}
          className="wide:justify-self-start"
          busy={busy}
          disabled={!subject.trim() || !message.trim()}
          onClick={() => run(gather)}
        >
          Send
        </Button>
        {progress && (
          <p role="status" className="text-dense text-soft tabular-nums">
            {`Sending ${progress.upTo} / ${progress.all} ...`}
            <Bar part={progress.upTo / progress.all} />
          </p>
        )}
        <ErrorBox msg={err} />
        <SuccessBox msg={ok} />
      </div>
      {asked && (
        <ConfirmDialog
          title="Send an e-mail"
          action="Send"
          // Not waited for: the dialog would hide the progress.
          onConfirm={() => void run(() => send(asked))}
          onClose={() => setAsked(null)}
        >
          Send this e-mail to {asked.length} address(es)?
        </ConfirmDialog>
      )}
    </Card>
  );
}
