/*
 * Shows one earlier broadcast as a list item: its words, its audience, its state and the counts of
 * whom it reached. The audience is worded with the same labels and valueWords that the form uses,
 * so both name it alike. The two buttons only report upward, since the page owns the draft and the
 * question that comes before a removal.
 */
import { audience_values, type ListedBroadcast } from '../../../contract/messages.ts';
import { relativeTime } from '../../inbox/ages.ts';
import { NotificationIcon } from '../../inbox/NotificationIcon.tsx';
import { Badge, StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { dateText, formatCount } from '../../kit/format.ts';
import { AUDIENCES, goesBy, valueWords } from './draft.ts';

/**
 * A plan audience with the values Gold and Silver reads "Plan: Gold, Silver". Everyone has no
 * values to name and so goes without the colon.
 */
function audienceWords({ audience, audience_val }: ListedBroadcast): string {
  const values = audience_values(audience, audience_val).map((value) => valueWords(audience, value));
  return audience === 'all' ? AUDIENCES.all : `${AUDIENCES[audience]}: ${values.join(', ')}`;
}

/**
 * A scheduled broadcast shows when it is due, and a sent one its age, counted from send_at if
 * sent_at is empty. Any other status is left to the general pill.
 */
function State({ status, send_at, sent_at }: ListedBroadcast) {
  if (status === 'scheduled') return <Badge tone="wait">Scheduled {dateText(send_at)}</Badge>;
  return status === 'sent' ? (
    <Badge tone="ok">{relativeTime(sent_at || send_at)}</Badge>
  ) : (
    <StatusPill s={status} />
  );
}

interface Props {
  sent: ListedBroadcast;
  onReuse: () => void;
  onRemove: () => void;
}

export function SentBroadcast({ sent, onReuse, onRemove }: Props) {
  const { recipients, reads, cleared } = sent;
  // Without recipients the share is 0 rather than the result of a division by zero. With 3 reads
  // among 8 recipients, 37.5 is rounded to 38.
  const percent = recipients > 0 ? Math.round((reads / recipients) * 100) : 0;
  // Push and e-mail counts show only where the broadcast used that channel, so a 0 there is a
  // result and not a channel left out. The audience line is cut after two lines, which is why its
  // full text is repeated as the title.
  return (
    <li className="flex flex-wrap items-start gap-3 py-3">
      <NotificationIcon n={{ ...sent, admin: true }} />
      <div className="wrap-anywhere grid min-w-0 flex-1 grid-cols-1 gap-2">
        <div>
          <h3 className="font-semibold">{sent.title}</h3>
          <p className="whitespace-pre-line text-dense text-soft">{sent.body}</p>
          <p title={audienceWords(sent)} className="line-clamp-2 text-faint text-sm">
            {audienceWords(sent)}
          </p>
        </div>
        <div className="flex flex-wrap gap-1.5">
          <State {...sent} />
          <Badge>Inbox {formatCount(recipients)}</Badge>
          {goesBy(sent, 'push') && <Badge>Push {formatCount(sent.push_recipients)}</Badge>}
          {goesBy(sent, 'email') && <Badge>E-mail {formatCount(sent.mails)}</Badge>}
          <Badge>{`Read ${formatCount(reads)} (${percent}%)`}</Badge>
          {cleared > 0 && <Badge>Cleared {formatCount(cleared)}</Badge>}
        </div>
        {sent.push_note && <p className="text-bad text-sm">{sent.push_note}</p>}
      </div>
      <div className="flex w-full flex-wrap gap-2 wide:pl-14">
        <Button size="small" kind="plain" onClick={onReuse}>
          Use it again
        </Button>
        <Button size="small" kind="danger" onClick={onRemove}>
          Remove from every customer
        </Button>
      </div>
    </li>
  );
}
