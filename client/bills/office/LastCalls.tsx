/*
 * Lists the latest bill calls to MobiKwik, with the text sent and the text answered, so that a
 * failing biller can be looked into. Nothing is fetched on mount: the button hands `load` to
 * `run`, which supplies the busy state and the error that the card shows. Each call becomes a
 * fold, and the first one in the server's order starts open.
 */
import { useState } from 'react';
import type { MobikwikCall } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Fold } from '../../kit/Fold.tsx';
import { dateText } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { Wire } from '../../kit/Wire.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

export function LastCalls() {
  // Undefined means not asked yet, an empty array means the server has none; only the second shows
  // the "No bill calls yet." line.
  const [calls, setCalls] = useState<MobikwikCall[]>();
  const { err, busy, run } = useAction();
  // The state is set after the await, so a failed reload leaves the earlier list on screen beneath
  // the error.
  const load = async () => setCalls(await callAdmin<MobikwikCall[]>('mkb_calls', { _quiet: true }));
  return (
    <Card
      title="Last calls to MobiKwik"
      note="Shows what we sent and what MobiKwik answered for the last bill calls (View Bill, Payment, Status). No password or token is shown. Send this to support when a biller fails."
    >
      <Button kind="plain" busy={busy} onClick={() => run(load)} className="mb-2">
        Show the last 8 calls
      </Button>
      <ErrorBox msg={err} />
      {calls?.length === 0 && <p className="text-dense text-soft">No bill calls yet.</p>}
      {calls?.map(({ call, time, http, request, response, error }, at) => (
        <Fold key={at} open={at === 0} title={`${call} · ${dateText(time)} · HTTP ${http}`}>
          <Wire label="Sent:" text={request} />
          <Wire label="Answer:" text={response} />
          {error && <p className="text-bad">Error: {error}</p>}
        </Fold>
      ))}
    </Card>
  );
}
