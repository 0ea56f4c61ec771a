/*
 * Puts together the form for a broadcast: message, audience, channels, timing and preview. The
 * draft belongs to the caller, and edits go up through change as partial drafts. A copy is derived
 * on each render with the push tick taken out unless push is ready; that copy is what gets
 * counted, previewed and sent. The audience count enables the send button and goes along to
 * onSend.
 */
import { Bell } from 'lucide-react';
import type { AudienceOptions } from '../../../contract/messages.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { AudienceFields, useAudienceCount } from './AudienceFields.tsx';
import { OneChip } from './ChipRow.tsx';
import { type Draft, EXPIRIES, isWritten, type Writing } from './draft.ts';
import { MessageFields, Preview } from './MessageFields.tsx';

/**
 * The rest object keeps draft and change together, so the parts that need both can be given them
 * in one spread.
 */
export function BroadcastForm({
  onSend,
  ...writing
}: Writing & { onSend: (draft: Draft, count: number) => void }) {
  const options = useLoad(() => callAdmin<AudienceOptions>('notif_options', { _quiet: true }));
  // Not known until the options are in: the push box is locked for undefined as well as for false,
  // while the warning shows only for false.
  const pushReady = options.data?.push_ready;
  const { change } = writing;
  // A tick that came with an older broadcast could not be taken out of a locked box.
  const draft = { ...writing.draft, push: writing.draft.push && pushReady === true };
  // The count depends on the audience and its values, which the copy leaves as they were, so
  // ticking push does not change the key it is asked under.
  const counted = useAudienceCount(draft);
  // A missing count is taken as 0, which keeps the button disabled until at least one customer is
  // known to be reached.
  const count = counted.data?.count ?? 0;
  // The button hands on the copy, not the caller's draft. A reused broadcast with the channels
  // 'inapp,push' on a site without push shows an empty box and goes out as 'inapp'. The inbox box
  // is ticked and locked because fieldsOf puts 'inapp' in every request.
  return (
    <Card
      title="Send a notification"
      note={
        <>
          It reaches the customers' inbox at once (the bell and a banner while the app is open) ·{' '}
          {pushReady === false ? (
            <b className="text-bad">Phone push is not set up for this site yet.</b>
          ) : (
            'optional: push to phones, e-mail.'
          )}
        </>
      }
    >
      <div className="grid grid-cols-1 gap-4">
        <ErrorBox msg={options.error} />
        <MessageFields {...writing} />
        <AudienceFields {...writing} options={options.data} counted={counted} />
        <div className="grid grid-cols-1 items-start gap-4 wide:grid-cols-2">
          <fieldset>
            <legend className="font-medium text-dense text-soft">Also send by</legend>
            <Checkbox label="Inbox + banner (always)" checked disabled onChange={() => {}} />
            <Checkbox
              label="Push to phones (works when the app is closed)"
              checked={draft.push}
              disabled={!pushReady}
              onChange={(push) => change({ push })}
            />
            <Checkbox
              label="E-mail (first 300 customers)"
              checked={draft.email}
              onChange={(email) => change({ email })}
            />
          </fieldset>
          <Timing {...writing} />
        </div>
        <div className="grid grid-cols-1 items-end gap-4 wide:grid-cols-2">
          <Preview {...draft} />
          <Button
            icon={Bell}
            disabled={!isWritten(draft) || count === 0}
            onClick={() => onSend(draft, count)}
          >
            {draft.later ? 'Schedule notification' : 'Send notification'}
          </Button>
        </div>
      </div>
    </Card>
  );
}

/**
 * Going back to Now hides the time but leaves send_at in the draft, so Schedule brings it back;
 * fieldsOf blanks it as long as later is false. Object.entries gives the hours as text, which is
 * what expires_hours holds, and lists such number keys in ascending order.
 */
const Timing = ({ draft, change }: Writing) => (
  <div className="grid grid-cols-1 gap-3">
    <OneChip
      label="When"
      choices={{ now: 'Now', later: 'Schedule' }}
      value={draft.later ? 'later' : 'now'}
      onChange={(when) => change({ later: when === 'later' })}
    />
    {draft.later && (
      <TextField
        label="Date and time (India)"
        type="datetime-local"
        value={draft.send_at}
        onChange={(send_at) => change({ send_at })}
      />
    )}
    <SelectField
      label="Disappears after"
      options={Object.entries(EXPIRIES).map(([value, label]) => ({ value, label }))}
      value={draft.expires_hours}
      onChange={(expires_hours) => change({ expires_hours })}
    />
  </div>
);
