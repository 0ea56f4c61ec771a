/*
 * Draws one activation fee as a card with its amount field, a badge for its state and a link to
 * its page. The card holds no state: value and changes come from the shared `edits`, found by the
 * charge's key, and Undo goes back there. Badge, outline and error therefore follow what is typed,
 * before anything is saved.
 */
import { MapPin, Users } from 'lucide-react';
import { Link } from 'react-router';
import type { Charge } from '../../../contract/sites.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { cx } from '../../kit/cx.ts';
import { formatCount } from '../../kit/format.ts';
import { NumberField } from '../../kit/NumberField.tsx';
import type { Edits } from '../settings/useEdits.ts';

function Kind({ every, required, set }: Charge & { set: boolean }) {
  // A fee above zero comes first, and only then does `every` matter. With a fee of 0, a required
  // charge reads "Not set" and any other reads "Free".
  if (set) return <Badge tone="brand">{every ? 'Every time' : 'One time'}</Badge>;
  return required ? <Badge tone="bad">Not set</Badge> : <Badge tone="ok">Free</Badge>;
}

export function ChargeCard({ charge, edits }: { charge: Charge; edits: Edits }) {
  const { key, label, required, when, where, users, link } = charge;
  const field = edits.field(key);
  // An empty field gives 0 and text that is no number gives NaN; neither is above zero, so both
  // count as not set.
  const [set, changed] = [Number(field.value) > 0, key in edits.changes];
  return (
    <Card
      title={label}
      aria-label={label}
      action={<Kind {...charge} set={set} />}
      className={cx('flex flex-col [&>header]:mb-1', changed && 'outline-2 outline-brand')}
    >
      <p className="mb-3 flex-1 text-dense text-soft">{when}</p>
      <NumberField
        label={label}
        prefix="₹"
        maxLength={10}
        className="[&>label]:sr-only [&_input]:pl-8 [&_input]:font-semibold"
        {...field}
        error={required && !set ? 'Nobody can activate until a fee is set.' : ''}
        end={
          changed && (
            <Button kind="quiet" onClick={() => edits.undo(key)}>
              Undo
            </Button>
          )
        }
      />
      <p className="mt-3 flex flex-wrap gap-x-4 gap-y-1 text-sm text-soft [&_svg]:inline [&_svg]:size-3.5 [&_svg]:align-[-2px]">
        <span>
          <MapPin aria-hidden /> {where}
        </span>
        {typeof users === 'number' && (
          <span>
            <Users aria-hidden /> {formatCount(users)} active
          </span>
        )}
        <Link to={link} className="reach ml-auto font-medium text-brand hover:underline">
          Open page →
        </Link>
      </p>
    </Card>
  );
}
