/*
 * Shows the folded staging area, where test keys are saved and sample orders are tried and
 * followed. The caller supplies `trial`, which builds each button, so this card sends no trial
 * itself. Saving the keys calls `reload`, and the fresh state then decides which buttons are
 * possible and which orders are listed.
 */
import type { ReactNode } from 'react';
import type { HubbleState } from '../../../../contract/gift-desk.ts';
import { Badge } from '../../../kit/Badge.tsx';
import { Card } from '../../../kit/Card.tsx';
import { Fold } from '../../../kit/Fold.tsx';
import { dateText, formatMoney } from '../../../kit/format.ts';
import { nice } from '../../words.ts';
import { KeysForm } from '../KeysForm.tsx';

/** A button that tries something at Hubble. */
export type Trial = (label: string, what: string, possible: boolean, reference_id?: string) => ReactNode;

/**
 * A trial needs both the id and the secret. The state says only that a secret is there, which is
 * enough for this test.
 */
export const hasStagingKeys = ({ client_id, has_secret }: HubbleState) => client_id !== '' && has_secret;

/**
 * A status that is not listed here gets the 'wait' tone where the orders are drawn.
 */
const TONES: Record<string, 'ok' | 'bad'> = { SUCCESS: 'ok', FAILED: 'bad', REFUSED: 'bad' };
/**
 * Only orders in these states get a "Check status" button. A status missing both here and in
 * `TONES` would look as if it were waiting but have no button.
 */
const UNDECIDED = ['PROCESSING', 'UNKNOWN', 'SENDING'];

export function Sandbox({
  state,
  trial,
  reload,
}: {
  state: HubbleState;
  trial: Trial;
  /**
   * Handed to `KeysForm` as `onSaved`. The buttons depend on the loaded state, not on what is
   * typed, so newly saved keys count only after this.
   */
  reload: () => Promise<unknown>;
}) {
  const { orders } = state;
  // Worked out from `state` on each render instead of being kept, so it cannot lag behind a
  // reload.
  const keys = hasStagingKeys(state);
  // The login and the two sample orders are possible only with keys. "Check status" passes true
  // instead, and adds the `reference_id` to say which order is meant; the other three leave it out
  // because they concern no existing order. The success badge counts only the orders in the loaded
  // list whose status is exactly 'SUCCESS'.
  return (
    <Card className="py-2">
      <Fold
        title={
          <>
            <h2 className="font-semibold text-lg">Staging sandbox</h2>
            <p className="text-dense text-soft">
              Test keys and sample orders, no real money. Only needed to try the API again.
            </p>
          </>
        }
      >
        <h3 className="mt-2 font-semibold">Staging keys</h3>
        <p className="wrap-anywhere -mt-2 text-dense text-soft">
          Hubble portal: Configuration &gt; Staging. Test server only: {state.base}
        </p>
        <KeysForm savedId={state.client_id} hasSecret={state.has_secret} onSaved={reload} />
        <h3 className="mt-2 font-semibold">
          Test orders <Badge>{orders.filter(({ status }) => status === 'SUCCESS').length} success</Badge>
        </h3>
        <p className="-mt-2 text-dense text-soft">
          Flipkart ends as Success and Myntra as Failed, after a short Processing. Wait a minute, then press
          Check status.
        </p>
        <div className="flex flex-wrap gap-2">
          {trial('Test staging login', 'login', keys)}
          {trial('Flipkart ₹50', 'flipkart', keys)}
          {trial('Myntra ₹500 (fails)', 'myntra', keys)}
        </div>
        <ul className="divide-y divide-line text-dense">
          {orders.map(({ reference_id, brand, amount, status, note, created_at }) => (
            <li key={reference_id} className="flex flex-wrap items-center justify-between gap-2 py-2.5">
              <p className="wrap-anywhere">
                <b className="font-semibold">
                  {brand} {formatMoney(amount)}
                </b>{' '}
                <Badge tone={TONES[status] ?? 'wait'}>{nice(status)}</Badge>
                <span className="block text-sm text-soft">
                  {dateText(created_at)} · {reference_id}
                </span>
                {note}
              </p>
              {UNDECIDED.includes(status) && trial('Check status', 'check', true, reference_id)}
            </li>
          ))}
        </ul>
      </Fold>
    </Card>
  );
}
