/*
 * Holds the draft of a notification for many customers and lists the earlier ones below it. The
 * form sends its edits up as partial drafts, and its button hands the draft and the audience count
 * to send, which only asks; the request goes out when the question is confirmed. Removal asks in
 * the same way. The draft is kept at this level because both the form and the reuse button of a
 * listed broadcast write to it.
 */
import { useState } from 'react';
import type { Broadcast, BroadcastSent, ListedBroadcast } from '../../contract/messages.ts';
import { scrollBehavior } from '../frame/motion.ts';
import { minutesSince } from '../kit/ages.ts';
import { Card } from '../kit/Card.tsx';
import { dateText } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { randomHex } from '../kit/randomHex.ts';
import { useLoad } from '../kit/useLoad.ts';
import { mayLeave, useUnsaved } from '../kit/useUnsaved.ts';
import { DeedsShown, useDeeds } from '../office/useDeeds.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { BroadcastForm } from './broadcasts/BroadcastForm.tsx';
import { type Draft, draftOf, EMPTY_DRAFT, fieldsOf, sentWords } from './broadcasts/draft.ts';
import { SentBroadcast } from './broadcasts/SentBroadcast.tsx';

/** A message for the inboxes of many, and what became of the earlier ones. */
export default function AdminNotifications() {
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  const list = useLoad(() => callAdmin<ListedBroadcast[]>('notif_list', { _quiet: true }));
  const deeds = useDeeds(list.reload);
  useUnsaved(draft.title + draft.body !== '');

  // The count only words the question and is not part of the request.
  function send(written: Draft, count: number) {
    const whom = written.audience === 'all' ? 'ALL customers' : `${count} customer(s)`;
    // A chosen time can pass while the form is open. With 10:00 chosen and 10:05 on the clock,
    // passed is true and later false, so the question speaks of sending now. The request still
    // carries the chosen time, because fieldsOf goes by written.later.
    const passed = written.later && minutesSince(written.send_at) > 0;
    const later = written.later && !passed;
    const when = later ? `On ${dateText(written.send_at)}: ` : '';
    deeds.ask({
      title: later ? 'Schedule notification' : 'Send notification',
      question: `${later ? 'Schedule for' : 'Send now to'} ${whom}?`,
      effect: `${passed ? 'The chosen time has passed, so it goes out at once: ' : when}${written.title}`,
      action: later ? 'Schedule' : 'Send',
      async run({ t_pin }) {
        const sent = await callAdmin<BroadcastSent>('notif_send', {
          ...fieldsOf(written),
          t_pin,
          confirmation: randomHex(16),
          _quiet: true,
        });
        // Emptied only after the server has answered, so a failed call leaves the draft in place.
        // The answer is worded from written, which this does not touch.
        setDraft(EMPTY_DRAFT);
        return sentWords(written, sent);
      },
    });
  }

  function reuse(sent: Broadcast) {
    // The copy replaces the whole draft, so a refusal here has to stop before anything is set.
    if (!mayLeave()) return;
    setDraft(draftOf(sent));
    window.scrollTo({ top: 0, behavior: scrollBehavior() });
  }

  const remove = ({ id, title }: Broadcast) =>
    deeds.ask({
      title: 'Remove notification',
      question: `Remove "${title}" from every customer's inbox? This cannot be undone.`,
      action: 'Remove',
      danger: true,
      pin: false,
      // With pin set to false this run takes no PIN, and the id alone names what to remove.
      run: () => callAdmin('notif_delete', { id, _quiet: true }).then(() => 'Removed.'),
    });

  // Changes are merged over the draft of this render. A control that alters two fields must
  // therefore pass both in one call; of two calls in a row, the second would undo the first.
  return (
    <div className="grid max-w-4xl grid-cols-1 gap-4">
      <BroadcastForm draft={draft} change={(changes) => setDraft({ ...draft, ...changes })} onSend={send} />
      <Card
        title="Sent notifications"
        note="Everything sent from here, with how many customers it reached and how many opened it."
      >
        <Loaded of={list}>
          {(all) =>
            all.length === 0 ? (
              <p className="py-6 text-center text-soft">Nothing sent yet.</p>
            ) : (
              <ul className="divide-y divide-line">
                {all.map((sent) => (
                  <SentBroadcast
                    key={sent.id}
                    sent={sent}
                    onReuse={() => reuse(sent)}
                    onRemove={() => remove(sent)}
                  />
                ))}
              </ul>
            )
          }
        </Loaded>
      </Card>
      <DeedsShown of={deeds} />
    </div>
  );
}
