/*
 * Draws one agent as a card: who he is, how far along the four steps he has come, why he is held
 * up and when things happened. It keeps no state. Title, step and colour come from STAGES, and the
 * button only reports the press to the parent, which makes the call and sets `busy`.
 */
import { agoText } from '../../kit/ages.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { dotted } from '../../kit/dotted.ts';
import { formatMoney } from '../../kit/format.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { personName } from '../../kit/people.ts';
import { Steps } from '../../kit/Steps.tsx';
import { inWords } from '../../kit/words.ts';
import { type Agent, overdue, STAGES } from './stages.ts';

/**
 * Takes the first character of each of the first two words: "ravi kumar singh" gives RK. The `u`
 * flag keeps a character outside the basic plane whole, and a name with nothing but spaces gives
 * "?".
 */
const initials = (name: string) => (name.match(/(?<!\S)\S/gu) ?? ['?']).slice(0, 2).join('').toUpperCase();

export function AgentCard({ agent, busy, onCheck }: { agent: Agent; busy: boolean; onCheck: () => void }) {
  const { username, stage, w_ok } = agent;
  // A stage that STAGES does not know is drawn as onboarding, so a new stage from the server
  // cannot break the card.
  const { title, step, tone } = STAGES[stage] ?? STAGES.onboarding;
  const name = personName(agent.owner_name) || username;
  const failed = stage === 'onboard_failed';
  // At step 0 the reason is the part of the remark before the first " | ", so "No match | code 7"
  // shows as "No match"; at later steps it is the KYC message. The KYC state is left out for a
  // failed onboarding. If no text results, `empty:hidden` takes the paragraph away.
  const reason = [!failed && agent.kyc_state, step === 0 ? agent.remark?.split(' | ')[0] : agent.kyc_msg];
  const warning = overdue(agent);
  const facts = {
    'Pay2New id': agent.outlet_id || '-',
    Started: agoText(agent.created_at, '-'),
    'Scan sent': agoText(agent.kyc_submitted_at, '-'),
    'Last checked': agoText(agent.kyc_checked_at, '-'),
    Withdrawals: w_ok > 0 ? `${w_ok} · ${formatMoney(agent.w_sum)}` : 'none',
  };
  return (
    <Card aria-label={name} className="grid grid-cols-1 content-start gap-3">
      <header className="flex items-start gap-3">
        <span
          aria-hidden
          className="grid size-10 shrink-0 place-items-center rounded-full bg-sunk font-semibold text-dense text-soft"
        >
          {initials(name)}
        </span>
        <div className="min-w-0 flex-1">
          <div className="flex flex-wrap items-center justify-between gap-x-2">
            <h3 className="wrap-anywhere font-semibold">{name}</h3>
            <Badge tone={tone}>{title}</Badge>
          </div>
          <p className="text-sm text-soft">
            {[username, agent.mobile_no || 'no mobile', inWords(agent.usertype)].join(' · ')}
          </p>
        </div>
      </header>
      <Steps steps={['Registered', 'Fingerprint', 'Approved', 'Withdrawn']} at={step} failed={failed} />
      <p className="wrap-anywhere text-dense text-soft empty:hidden">{dotted(...reason)}</p>
      {warning && <WarningBox>{warning}</WarningBox>}
      <dl className="flex flex-wrap gap-x-5 gap-y-2 text-dense">
        {Object.entries(facts).map(([label, value]) => (
          <div key={label}>
            <dt className="text-faint text-xs">{label}</dt>
            <dd className="font-medium tabular-nums">{value}</dd>
          </div>
        ))}
      </dl>
      {['scan', 'approval', 'ready'].includes(stage) && (
        <Button kind="plain" size="small" disabled={busy} onClick={onCheck}>
          Check with Pay2New now
        </Button>
      )}
    </Card>
  );
}
