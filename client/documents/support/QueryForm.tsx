/*
 * Takes a support query and sends it to the service. The three fields live together in one kept
 * draft, which the inputs read and write through field and which is sent as it stands. The chosen
 * type decides the icon and the hint. After a successful send the draft is emptied and the caller
 * is told through onSent.
 */
import { Send } from 'lucide-react';
import type { FormEvent } from 'react';
import { LONGEST_QUERY } from '../../../contract/support.ts';
import { callApi } from '../../frame/api.ts';
import { QUERY_DRAFT } from '../../frame/unfinished.ts';
import { useDraft } from '../../frame/useDraft.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { FieldNote } from '../../kit/Field.tsx';
import { IconTile } from '../../kit/Icon.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { TextArea } from '../../kit/TextArea.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { supportQueryTypes } from './query-types.ts';

/**
 * Built once when the module loads, as the list of types is fixed.
 */
const OPTIONS = supportQueryTypes.map(({ id, label, icon, color }) => ({
  value: id,
  label: <span className="-mx-1 block text-left text-dense">{label}</span>,
  icon: <IconTile icon={icon} color={color} size={28} />,
}));

/**
 * The keys are the parameter names that the service receives, and complaint_type must start as one
 * of the ids in supportQueryTypes.
 */
const EMPTY = { complaint_type: 'Recharge', complaint_msg: '', tran_id: '' };

export function QueryForm({ onSent }: { onSent: () => void }) {
  // Who looks for the order's number in the history finds his message again.
  const [query, setQuery] = useDraft(QUERY_DRAFT, EMPTY, { stays: true });
  const { complaint_type, complaint_msg } = query;
  // Makes the value and onChange of one input, to be spread into it; the name is checked against
  // the keys of EMPTY.
  const field = (name: keyof typeof EMPTY) => ({
    value: query[name],
    // The draft is replaced as a whole, so the other two fields are copied along.
    onChange: (value: string) => setQuery({ ...query, [name]: value }),
  });
  const { run, busy, err, ok } = useAction();
  // Every complaint_type, that of a kept draft included, must be an id in supportQueryTypes;
  // otherwise find gives undefined and taking it apart throws while rendering. Keep this in mind
  // when an id is renamed or removed.
  const { icon, color, hint } = supportQueryTypes.find(({ id }) => id === complaint_type)!;
  // The service counts bytes, and a letter of Hindi has three.
  const used = new TextEncoder().encode(complaint_msg).length;
  // Ten Hindi letters of three bytes each show as 30 here, and ten Latin ones as 10.
  const counter = `${used}/${LONGEST_QUERY}`;
  // A message of exactly LONGEST_QUERY bytes may still be sent.
  const tooLong = used > LONGEST_QUERY;

  function send(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    void run(async () => {
      // The steps below run only after the service has accepted the query. When the call throws
      // they are skipped, so the typed text stays in the draft for another try. The type is kept
      // after success, and only the message and the ID are emptied.
      await callApi('support', 'raise', query);
      setQuery({ ...EMPTY, complaint_type });
      onSent();
      return 'Your query was sent. We will reply here.';
    });
  }

  // The button tests the trimmed message because the browser's own "required" check accepts a
  // message of nothing but spaces.
  return (
    <Card
      title="Raise a query"
      note="Pick what it is about, add the transaction ID if you have it, and tell us what happened."
      action={<IconTile icon={icon} color={color} size={44} />}
    >
      <form onSubmit={send} className="grid grid-cols-1 gap-4">
        <div>
          <Choices label="Query type" columns={2} options={OPTIONS} {...field('complaint_type')} />
          <FieldNote hint={hint} />
        </div>
        <TextField
          label={
            <>
              Transaction / order ID <i>(optional)</i>
            </>
          }
          placeholder="e.g. the order number from your receipt"
          maxLength={60}
          autoComplete="off"
          {...field('tran_id')}
        />
        <TextArea
          label="Your message"
          placeholder="Tell us what happened, the amount and the time."
          required
          rows={4}
          maxLength={LONGEST_QUERY}
          hint={counter}
          error={tooLong ? `${counter} · Message is too long.` : undefined}
          {...field('complaint_msg')}
        />
        <Button type="submit" icon={Send} busy={busy} disabled={!complaint_msg.trim() || tooLong}>
          Send query
        </Button>
        <Outcome err={err} ok={ok} />
      </form>
    </Card>
  );
}
