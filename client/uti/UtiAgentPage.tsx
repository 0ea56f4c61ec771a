/*
 * Shows the page for PAN applications that are made on the UTI portal and paid from the wallet.
 * One status call brings the registration and both prices, and `active` then decides between the
 * registration card and the button to the portal. A finished registration reloads that status,
 * which swaps the one for the other. The list of applications below does its own loading through
 * `DayHistory`, which gets `summary` for the totals and `asPrices` for the form in which rows are
 * shown.
 */
import type { UtiAgentStatus } from '../../contract/uti.ts';
import { callApi } from '../frame/api.ts';
import { Card } from '../kit/Card.tsx';
import { formatMoney } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { WarningBox } from '../kit/MessageBox.tsx';
import type { Row } from '../kit/records.ts';
import { sumOfAmounts } from '../kit/records.ts';
import { DayHistory } from '../lists/DayHistory.tsx';
import { HowItWorks } from '../paying/HowItWorks.tsx';
import { priceWords } from '../paying/price.ts';
import { usePrices } from '../paying/usePrices.ts';
import { BecomeAgent, OpenPortal } from './agents/agent.tsx';
import { asPrices, chargeColumns } from './columns.ts';
import { Counters, Head } from './pieces.tsx';

const STEPS = [
  ['Register once', 'Becomes your agent id on the UTI portal. No fee.'],
  ['Open the UTI portal', 'Fill the PAN form there, as for any application.'],
  ['Wallet pays itself', 'The price of your plan is taken from your wallet automatically.'],
  ['Rejected? Money returns', 'Refunds and reversals come back to your wallet on their own.'],
] as const;

/**
 * Splits the rows by the exact word 'refunded'; a row with another status counts as an application
 * and goes into the paid sum. Of five rows with two refunded, it shows 3 applications with the
 * note 'not refunded', the sum of those three, and 2 refunds. Without refunds the note stays
 * empty.
 */
function summary(rows: Row[]) {
  const paid = rows.filter(({ status }) => status !== 'refunded');
  const refunded = rows.length - paid.length;
  return (
    <Counters
      of={[
        ['Applications', paid.length, refunded > 0 ? 'not refunded' : ''],
        ['Paid', formatMoney(sumOfAmounts(paid))],
        ['Refunded', refunded],
      ]}
    />
  );
}

/**
 * The price warning appears unless both prices are above zero. A missing price becomes `NaN` and
 * an empty one 0, and neither passes the comparison, so they count as not set; one good price
 * beside a zero still warns. The steps card stands before the list for a newcomer, and
 * `order-last` moves it to the end of the grid once the agent is active, without changing its
 * place in the markup.
 */
export default function UtiAgent() {
  const status = usePrices(() => callApi<UtiAgentStatus>('utiagent', 'status', { _quiet: true }));
  return (
    <Loaded of={status}>
      {({ active, agent_id, rate, rate_e, missing_profile }) => (
        <div className="grid max-w-[720px] grid-cols-1 gap-3">
          <Head
            over="UTI · PAN card"
            title="UTI E-Wallet PAN"
            state={active ? ['Agent active', 'ok'] : ['Not registered', 'none']}
            text="Apply for PAN cards on the UTI portal and pay straight from your wallet."
          >
            {active && (
              <p className="text-dense text-soft">
                Agent id <b className="font-semibold text-ink">{agent_id}</b>
              </p>
            )}
            <Counters
              of={[
                ['Physical PAN card', priceWords(rate), 'per application'],
                ['e-PAN (digital)', priceWords(rate_e), 'per application'],
              ]}
            />
            {!(Number(rate) > 0 && Number(rate_e) > 0) && (
              <WarningBox>
                No price is set for your plan yet. Applications are paused until your upline or admin sets it.
              </WarningBox>
            )}
            {active && <OpenPortal module="utiagent" name="UTI" />}
          </Head>
          {!active && (
            <BecomeAgent
              module="utiagent"
              title="Become an agent"
              text="One-time, free. Your Insurance agent id is used automatically if you have one."
              fee={undefined}
              missing={missing_profile}
              action="Register as agent"
              pin={{ title: 'Register as UTI E-Wallet PAN agent', lines: [['Service', 'UTI E-Wallet PAN']] }}
              onDone={status.reload}
            />
          )}
          <Card title="How it works" className={active ? 'order-last' : ''}>
            <HowItWorks steps={STEPS} />
          </Card>
          <h2 className="mt-2 font-semibold text-lg">My applications</h2>
          <DayHistory
            module="utiagent"
            action="history"
            cols={chargeColumns}
            summary={summary}
            shown={asPrices}
            empty="No applications in this period."
          />
        </div>
      )}
    </Loaded>
  );
}
