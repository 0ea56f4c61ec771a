/*
 * Lets an admin edit the scrolling notice on the customers' Home screen and send a push message to
 * phones. One notice_get call feeds both cards: the note goes to the strip editor, and push_ready
 * decides whether the push button can be used. Saving the strip needs no PIN, whereas a push goes
 * through a PIN sheet whose confirmation calls the sending function. Each card keeps its own
 * unsaved text and reports it through useUnsaved.
 */
import { Send } from 'lucide-react';
import { useState } from 'react';
import { LONGEST } from '../../contract/messages.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { ErrorBox, SuccessBox } from '../kit/MessageBox.tsx';
import { PinSheet } from '../kit/PinSheet.tsx';
import { Skeleton } from '../kit/Skeleton.tsx';
import { TextArea } from '../kit/TextArea.tsx';
import { TextField } from '../kit/TextField.tsx';
import { useAction } from '../kit/useAction.ts';
import { useLoad } from '../kit/useLoad.ts';
import { useUnsaved } from '../kit/useUnsaved.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { ONE_SITE } from './one-site.ts';
import { fitted } from './typing.ts';

/** Two ways to everybody that leave nothing in the inboxes. */
export default function AdminNotice() {
  const loaded = useLoad(() =>
    callAdmin<{ note: string; push_ready: boolean }>('notice_get', { _quiet: true }),
  );
  return (
    <div className="grid max-w-3xl grid-cols-1 gap-4">
      <Card
        title="Notice on the customers' Home screen"
        note={`The one-line scrolling strip. Each line becomes one message. Leave it empty to hide the strip. ${ONE_SITE}`}
      >
        <Loaded of={loaded} waiting={<Skeleton className="h-57.5" />}>
          {({ note }) => <Strip stored={note} reload={loaded.reload} />}
        </Loaded>
      </Card>
      <PushCard ready={loaded.data?.push_ready} />
    </div>
  );
}

function Strip({ stored, reload }: { stored: string; reload: () => unknown }) {
  // Null means untouched, and the field then shows the stored text. An empty string is a real
  // edit, the one that hides the strip, so the fallback has to be ?? and not ||.
  const [note, setNote] = useState<string | null>(null);
  const { err, ok, busy, run } = useAction();
  // Typing the stored text back counts as nothing unsaved, though the button stays enabled, since
  // it looks for null alone.
  useUnsaved(note !== null && note !== stored);
  async function save() {
    await callAdmin('notice_save', { note, _quiet: true });
    // The reload comes before the draft is dropped; the other way round, the field would fall back
    // to the old text until the new one arrived. If the save rejects, neither step runs and the
    // typed text stays.
    await reload();
    // Back at null, the button is disabled and the success text may show; the next keystroke hides
    // that text again.
    setNote(null);
    return 'Saved. Customers see it within 5 minutes.';
  }
  // The field is read-only while busy, because letters typed during a save would be lost when the
  // draft returns to null.
  return (
    <div className="grid grid-cols-1 gap-4">
      <TextArea
        label="Notice"
        className="[&>textarea]:min-h-36"
        maxLength={LONGEST.note}
        readOnly={busy}
        value={note ?? stored}
        onChange={setNote}
      />
      <Button
        className="wide:justify-self-start"
        busy={busy}
        disabled={note === null}
        onClick={() => run(save)}
      >
        Save notice
      </Button>
      <ErrorBox msg={err} />
      <SuccessBox msg={note === null ? ok : ''} />
    </div>
  );
}

/**
 * The keys double as the request's field names, for send spreads the whole object into push_send.
 */
const NO_PUSH = { headings: '', contents: '', url: '', big_picture: '' };

/**
 * Each first entry must be a key of the push state, as it serves both to read the value and to
 * name the key that changes.
 */
const ADDRESSES = [
  ['url', 'Open this link when tapped (optional, https)'],
  ['big_picture', 'Picture (optional, https)'],
] as const;

/**
 * Until the load has answered, ready is undefined: the button is disabled, but the warning waits
 * for an explicit false.
 */
function PushCard({ ready }: { ready: boolean | undefined }) {
  const [push, setPush] = useState(NO_PUSH);
  const [asking, setAsking] = useState(false);
  // Only the title and the message count as unsaved; a link or picture address alone does not.
  useUnsaved(push.headings + push.contents !== '');
  async function send(t_pin: string) {
    const { recipients } = await callAdmin<{ recipients: number }>('push_send', {
      ...push,
      t_pin,
      _quiet: true,
    });
    // Reached only when the call has succeeded, so a failed send keeps the message for another
    // try.
    setPush(NO_PUSH);
    return `Sent to ${recipients} device(s).`;
  }
  // The button merely opens the sheet; nothing goes out until it is confirmed. A title or message
  // of blanks alone keeps the button disabled.
  return (
    <Card
      title="Push message"
      note={
        <>
          Goes to every phone that has the app and allowed notifications (OneSignal).{' '}
          {ready === false && <b className="text-bad">Push is not set up for this site yet.</b>}
        </>
      }
    >
      <div className="grid grid-cols-1 gap-4">
        <TextField
          label="Title"
          value={push.headings}
          onChange={(typed) => setPush({ ...push, headings: fitted(typed, LONGEST.push_title) })}
        />
        <TextArea
          label="Message"
          value={push.contents}
          onChange={(typed) => setPush({ ...push, contents: fitted(typed, LONGEST.push_text) })}
        />
        {ADDRESSES.map(([name, label]) => (
          <TextField
            key={name}
            label={label}
            inputMode="url"
            placeholder="https://"
            value={push[name]}
            onChange={(address) => setPush({ ...push, [name]: address })}
          />
        ))}
        <Button
          kind="plain"
          icon={Send}
          className="wide:justify-self-start"
          disabled={!ready || !push.headings.trim() || !push.contents.trim()}
          onClick={() => setAsking(true)}
        >
          Send to everyone
        </Button>
      </div>
      {asking && (
        <PinSheet
          title="Push message"
          question="Send this push message to ALL customers?"
          effect={push.headings}
          action="Send"
          onConfirm={send}
          onClose={() => setAsking(false)}
        />
      )}
    </Card>
  );
}
