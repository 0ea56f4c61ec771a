/*
 * The insurance page of an agent: it explains the service, offers activation or the way into the
 * portal, and lists the policies sold. One status request decides which of the two is shown. After
 * activation that status is reloaded, which swaps the form for the portal button. The history
 * below loads separately and is shown whether the agent is active or not, with a summary counted
 * from its rows.
 */
import { Bike, Car, HeartPulse, ShieldCheck, Umbrella } from 'lucide-react';
import type { InsuranceStatus } from '../../contract/uti.ts';
import { callApi } from '../frame/api.ts';
import { openPaymentPage } from '../frame/payment-page.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { formatMoney } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import type { Row } from '../kit/records.ts';
import { sumOfAmounts } from '../kit/records.ts';
import { useCountUp } from '../kit/useCountUp.ts';
import { DayHistory } from '../lists/DayHistory.tsx';
import { HowItWorks } from '../paying/HowItWorks.tsx';
import { usePrices } from '../paying/usePrices.ts';
import { BecomeAgent, OpenPortal } from './agents/agent.tsx';
import { withPolicyReceipts } from './agents/policyReceipt.ts';
import { policyColumns } from './columns.ts';
import { Counters, Head } from './pieces.tsx';

/**
 * Title, text and icon of each card entry. The steps below go to the same component without an
 * icon.
 */
const COVERS = [
  ['Car insurance', 'Comprehensive & third-party cover', Car],
  ['Bike insurance', 'New, renewal & break-in policies', Bike],
  ['Health insurance', 'Individual & family floater plans', HeartPulse],
  ['Life insurance', 'Term & protection plans for customers', Umbrella],
] as const;

/**
 * The order is the order the agent goes through, from activation to commission.
 */
const STEPS = [
  ['Activate once', 'Your profile and location create your agent id'],
  ['Open the POS', 'Compare insurers and issue the policy there'],
  ['Wallet pays', 'The premium is taken from your wallet; your customer pays you'],
  ['You earn', 'Commission is credited to your wallet'],
] as const;

/**
 * Sums up the rows that the history hands over, so the figures follow the period chosen there.
 */
function Sold({ rows }: { rows: Row[] }) {
  // Counts failed policies too, unlike the premium. The running value is rounded on display so
  // that no fractions of a policy show while it counts up.
  const policies = useCountUp(rows.length, 900);
  // Failed policies are left out because their premium should not count as sold. With rows of 500,
  // 300 and a failed 200, the card shows 3 policies and a premium of 800.
  const premium = useCountUp(Number(sumOfAmounts(rows.filter(({ status }) => status !== 'failed'))), 900);
  // Counts the rows that have a receipt address, the same condition that gives a row its "Insurer
  // page" button.
  const receipts = useCountUp(rows.filter(({ receipt_url }) => receipt_url).length, 900);
  return (
    <Counters
      of={[
        ['Policies', Math.round(policies)],
        ['Premium', formatMoney(premium)],
        ['Receipts', Math.round(receipts)],
      ]}
    />
  );
}

export default function Insurance() {
  // Kept in a variable because its reload is also passed to BecomeAgent as onDone. Without that,
  // the activation form would stay on screen after a successful activation.
  const status = usePrices(() => callApi<InsuranceStatus>('insurance', 'status', { _quiet: true }));
  // The text about a complete profile appears only when missing_profile is empty; otherwise the
  // missing items are handed to the form. For an active agent the two explaining cards move below
  // the history. That is done with the CSS order alone, so their place in the markup, and with it
  // the reading order, stays the same.
  return (
    <Loaded of={status}>
      {({ active, activation_fee, missing_profile }) => (
        <div className="grid max-w-[720px] grid-cols-1 gap-3">
          <Head
            over={<ShieldCheck aria-hidden className="size-10 text-brand" />}
            title={
              <>
                Insurance <span className="text-brand">made simple</span>
              </>
            }
            state={active ? ['Agent active', 'ok'] : ['Earn with insurance', 'none']}
            text="Sell car, bike, health and life policies to your customers and earn commission on every policy."
            badges={['Instant issue', 'Earn on every policy', 'Trusted insurers', 'Renewals too']}
          >
            {active && <OpenPortal module="insurance" name="insurance" />}
          </Head>
          {!active && (
            <BecomeAgent
              module="insurance"
              title="One-time activation"
              text={missing_profile.length === 0 && 'Your profile is complete. You are ready to activate.'}
              fee={activation_fee}
              feeLabel="Debited from your wallet"
              missing={missing_profile}
              action="Activate this service"
              pin={{ title: 'Activate insurance service', lines: [['Service', 'Insurance POS']] }}
              onDone={status.reload}
            />
          )}
          <div className={`grid grid-cols-1 gap-3 wide:grid-cols-2 ${active ? 'order-last' : ''}`}>
            <Card title="What you can sell">
              <HowItWorks steps={COVERS} />
            </Card>
            <Card title="How it works">
              <HowItWorks steps={STEPS} />
            </Card>
          </div>
          <h2 className="mt-2 font-semibold text-lg">My policies</h2>
          <DayHistory
            module="insurance"
            action="history"
            cols={policyColumns}
            summary={(rows) => <Sold rows={rows} />}
            shown={withPolicyReceipts}
            empty="No policies in this period."
            actions={({ receipt_url }) =>
              receipt_url && (
                <Button kind="plain" size="small" onClick={() => openPaymentPage(receipt_url)}>
                  Insurer page
                </Button>
              )
            }
          />
        </div>
      )}
    </Loaded>
  );
}
