/*
 * Shows what a DTH company tells about a customer, in two independent parts: the account facts and
 * the connection status. Both come from the state of useDthInfo, where each part is waiting,
 * failed, answered or not asked for yet. The card loads nothing itself; its buttons call the
 * handlers it was given.
 */
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { cleanProviderValue, knownFacts } from './customer-words.ts';
import type { DthRefresh, useDthInfo } from './useDthInfo.ts';

interface Props {
  d: ReturnType<typeof useDthInfo>;
  /**
   * Leaving out a handler also leaves out its button.
   */
  onInfo?: () => void;
  onHeavy?: () => void;
}

/** Who the customer is and what he owes, so that nobody recharges a stranger. */
export function DthCustomerCard({ d, onInfo, onHeavy }: Props) {
  // A lookup counts from its start, whether it is running, answered or failed.
  const looked = d.infoBusy || d.info || d.infoErr;
  const checked = d.heavyBusy || d.heavy || d.heavyErr;
  // With a button to offer, the card stays even before the first lookup, since it is the place to
  // start one.
  if (!looked && !checked && !onInfo && !onHeavy) return null;
  return (
    <Card aria-label="Customer details">
      <header className="mb-3 flex flex-wrap items-center justify-between gap-2">
        <h2 className="font-semibold text-lg">Customer details</h2>
        <div className="flex gap-1.5">
          {onInfo && (
            <Button kind="plain" size="small" disabled={d.infoBusy} onClick={onInfo}>
              Customer info
            </Button>
          )}
          {onHeavy && (
            <Button kind="plain" size="small" disabled={d.heavyBusy} onClick={onHeavy}>
              Check status
            </Button>
          )}
        </div>
      </header>
      <Info d={d} />
      {checked && (
        <section className="mt-3 border-line border-t pt-3">
          <h3 className="mb-1.5 font-medium text-dense text-soft">Connection status</h3>
          {d.heavyBusy && <Waiting lines={1} />}
          <ErrorBox msg={d.heavyErr} />
          {d.heavy && <Connection of={d.heavy} />}
        </section>
      )}
    </Card>
  );
}

function Info({ d }: Pick<Props, 'd'>) {
  // Waiting comes first, because a new lookup has already cleared the old facts and would
  // otherwise show the hint to tap the button.
  if (d.infoBusy) return <Waiting lines={4} />;
  const facts = knownFacts(d.info ?? {});
  if (facts.length > 0)
    return (
      <dl className="grid grid-cols-2 gap-x-4 gap-y-2">
        {facts.map(([label, value]) => (
          <div key={label} className="min-w-0">
            <dt className="text-faint text-xs">{label}</dt>
            <dd className="font-semibold text-dense tabular-nums">{value}</dd>
          </div>
        ))}
      </dl>
    );
  if (d.infoErr) return <ErrorBox msg={d.infoErr} />;
  // An answer without usable facts differs from no answer: an object whose values are all "NA"
  // gets the first text, null the second.
  return (
    <p className="text-dense text-soft">
      {d.info
        ? 'The provider has no details for this number. You can still recharge.'
        : "Tap “Customer info” to see the customer's name, plan and balance."}
    </p>
  );
}

function Connection({ of: { status, customer_name, desc } }: { of: DthRefresh }) {
  // A cleaned status of "N/A" is empty and draws no badge. "ACTIVE" counts as active whatever its
  // case; other words get the bad tone.
  const word = cleanProviderValue(status);
  const name = cleanProviderValue(customer_name);
  return (
    <p className="text-dense">
      {word && <Badge tone={word.toLowerCase() === 'active' ? 'ok' : 'bad'}>{word}</Badge>}{' '}
      {name && <b className="font-semibold">{name}. </b>}
      {cleanProviderValue(desc)}
    </p>
  );
}

/**
 * The grid has two columns, so four lines take eight placeholders.
 */
const Waiting = ({ lines }: { lines: number }) => (
  <div role="status" aria-label="Loading" className="grid grid-cols-2 gap-x-4 gap-y-2">
    {Array.from({ length: 2 * lines }, (_, at) => (
      <Skeleton key={at} className="h-9" />
    ))}
  </div>
);
