/*
 * Tells how near the form is to being sent, as a track of steps with one line of text, and lists
 * the missing fields as buttons. Both parts draw what checklist has worked out and keep no state,
 * so they change together with the draft.
 */
import { Card } from '../../../kit/Card.tsx';
import { Track } from '../Track.tsx';
import { type checklist, firstOf, goToField, type Missing } from './checklist.ts';

const STEPS = ['Fill details', 'Upload files', 'Pay & submit', 'We process'];

/**
 * The props are the checklist's own answer, so LongForm can spread it in whole and a change of its
 * shape is noticed by the type check.
 */
type Props = ReturnType<typeof checklist> & {
  /** What the button under the form reads. */
  action: string;
};

/**
 * step counts from 1 and the index from 0, hence at + 1. With step 2, 'Fill details' is done,
 * 'Upload files' is under way and the last two are still to come.
 */
export const Readiness = ({ missing, readiness, step, action }: Props) => (
  <Card className="grid gap-1 py-2.5">
    <Track
      stages={STEPS.map((name, at) => [name, at + 1 < step ? 'ok' : at + 1 === step ? 'wait' : 'none'])}
    />
    {/* One line whatever it says, or the form would move while it is filled. */}
    <p className="truncate text-sm text-soft">
      {missing.length > 0
        ? `${readiness}% ready. Still needed: ${firstOf(missing, 3)}`
        : `Everything is ready. Press ${action} and confirm with your PIN.`}
    </p>
  </Card>
);

/** Each of them leads to its field. */
export const MissingFields = ({ missing }: { missing: Missing[] }) => (
  <div className="rounded-field bg-bad-tint px-3.5 py-3 text-bad text-dense">
    <p role="alert" className="font-semibold">
      {missing.length === 1 ? '1 field is missing' : `${missing.length} fields are missing`}. Please fill:
    </p>
    <ul className="flex flex-wrap gap-x-4">
      {missing.map(({ name, text }) => (
        <li key={name}>
          <button
            type="button"
            onClick={() => goToField(name)}
            className="min-h-11 text-left underline underline-offset-2"
          >
            {text}
          </button>
        </li>
      ))}
    </ul>
  </div>
);
