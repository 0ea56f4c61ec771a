/*
 * Shows the stored answers of the bank partner for onboardings and account requests, each folded
 * under a title line. Nothing is fetched when the card appears: the load belongs to `LastAnswers`,
 * which is mounted only after the button is pressed.
 */
import { useState } from 'react';
import { StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { dotted } from '../../kit/dotted.ts';
import { Fold } from '../../kit/Fold.tsx';
import { dateText } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { Wire } from '../../kit/Wire.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * Each field can be null, which is why the rows below give `remark` and `response` a fallback text
 * before they reach `Wire`.
 */
type Answered = Record<
  'username' | 'order_id' | 'status' | 'updated_at' | 'remark' | 'response',
  string | null
>;

export function BankDebugCard() {
  // Goes from false to true and not back, so the answers stay open until the card itself is
  // unmounted.
  const [wanted, setWanted] = useState(false);
  return (
    <Card
      title="Last answers from IMB"
      note="To see why an onboarding or an account request failed. Keys are never stored here."
    >
      {wanted ? (
        <LastAnswers />
      ) : (
        <Button kind="plain" onClick={() => setWanted(true)}>
          Show the last answers
        </Button>
      )}
    </Card>
  );
}

function LastAnswers() {
  const answers = useLoad(async () => {
    const { agents, accounts } = await callAdmin<Record<'agents' | 'accounts', Answered[]>>('bank_debug', {
      _quiet: true,
    });
    // Takes the kind first and returns the function for `map`, so both lists get the same row
    // shape. The title tells an onboarding from an account request once they are mixed, and is
    // also the React key of the row.
    const named = (kind: string) => (row: Answered) => ({
      ...row,
      title: `${kind}: ${dotted(row.username, row.order_id)}`,
    });
    // Onboardings come first, then accounts, each in the order the server sent. The two are not
    // sorted together by date.
    return [...agents.map(named('Onboarding')), ...accounts.map(named('Account'))];
  });
  return (
    <Loaded of={answers}>
      {(rows) => (
        <div className="divide-y divide-line">
          {rows.length === 0 && <p className="text-soft">Nothing yet.</p>}
          {rows.map(({ title, status, updated_at, remark, response }) => (
            <Fold
              key={title}
              title={
                <span className="flex flex-wrap items-center gap-x-3 py-1.5 font-normal">
                  <b className="font-medium">{title}</b> <StatusPill s={status} />
                  <span className="text-faint">{dateText(updated_at)}</span>
                </span>
              }
            >
              <Wire label={remark ?? ''} text={response || '(nothing stored)'} />
            </Fold>
          ))}
        </div>
      )}
    </Loaded>
  );
}
