/*
 * Lists the bank account requests and agent onboardings that have no final outcome yet, and lets
 * the office settle them by hand. One load brings both lists, and one `useDeeds` object, given
 * that load's reload, serves the row buttons of both. A check acts at once through `deeds.act`,
 * whereas a decision goes through `deeds.ask`, which receives the question and a `run` built by
 * `deciding`. That `run` posts the row's ids, the decision and whatever was typed, then gives back
 * the words to show. Staff see the same lists without the decision buttons and without the debug
 * and settings cards below.
 */
import { useAuth, usePermission } from '../frame/session.tsx';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { formatMoney } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { isAwaited } from '../kit/loads.ts';
import { useLoad } from '../kit/useLoad.ts';
import { OfficeList } from '../office/OfficeList.tsx';
import { type Deeds, DeedsShown, useDeeds } from '../office/useDeeds.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { BankDebugCard } from './desk/BankDebugCard.tsx';
import { BankSettingsCard } from './desk/BankSettingsCard.tsx';
import { stacked } from './desk/columns.tsx';

/**
 * Both `id` and `order_id` travel back with a decision, so each row of either list has to carry
 * the two.
 */
type Waiting = { id: number; order_id: string; username: string; date_time: string };
/**
 * `amount` arrives as text; the refund question passes it through `formatMoney`. A request may
 * have no `request_id`.
 */
type Request = Waiting & { name: string; amount: string; request_id: string | null };
type Onboarding = Waiting & { fee: string; remark: string | null };

/** Account requests and onboardings that IMB has not ended. */
export default function AdminBankPending() {
  // Everyone whose type is not 'staff' gets the decision buttons, the texts that speak of
  // deciding, and the two cards at the bottom. The value steers only what is drawn on this page.
  const decides = useAuth().user?.usertype !== 'staff';
  // A right apart from `decides`: staff who hold it may ask for the state of a request, though
  // they cannot settle it. Only account requests have this button, not onboardings.
  const checks = usePermission()('check_status');
  // Both lists come in one answer, so their counts belong to the same moment and one reload renews
  // the two together.
  const waiting = useLoad(() =>
    callAdmin<{ accounts: Request[]; agents: Onboarding[] }>('bank_pending', { _quiet: true }),
  );
  const deeds = useDeeds(waiting.reload);
  // Spread into every row button, so a running deed disables all of them, not just the one
  // pressed. `as const` keeps 'plain' and 'small' as literal types. The refusing buttons write
  // `kind="danger"` after the spread, and the later prop wins; put before it, the button would
  // turn plain again.
  const small = { kind: 'plain', size: 'small', disabled: deeds.busy } as const;
  // Runs without a question first, since it takes no decision. The server's answer is the message;
  // an empty one is replaced by 'Checked.', so there is always something to tell.
  const check = ({ id }: Request) =>
    deeds.act(async () => (await callAdmin<string>('bank_check', { id })) || 'Checked.');

  return (
    <div className="grid grid-cols-1 gap-3">
      <Card>
        <h2 className="font-semibold text-lg">Bank accounts waiting</h2>
        <p className="text-dense text-soft">
          The cron asks IMB for every request after 10 minutes, for ten days. Older ones wait for{' '}
          {decides ? 'you. Decide by hand only when sure.' : 'the administrator.'}
        </p>
      </Card>
      <Loaded of={waiting}>
        {({ accounts, agents }) => (
          <>
            <h2 className="font-semibold">Account requests ({accounts.length})</h2>
            <OfficeList
              label="Account requests"
              rows={accounts}
              count={false}
              empty="Nothing waiting."
              columns={[
                {
                  head: 'Order, IMB request',
                  // The two ids share one cell. Where `request_id` is null, React leaves the span
                  // empty and the order id stands alone. `wrap-anywhere` lets a long id break
                  // instead of widening the table.
                  cell: (row) =>
                    stacked(row.order_id, <span className="wrap-anywhere">{row.request_id}</span>),
                },
                { head: 'Customer', key: 'name', phone: 'head' },
                { head: 'Agent', key: 'username', phone: 'under' },
                { head: 'Amount', key: 'amount', phone: 'end' },
                { head: 'Date', key: 'date_time', phone: 'under' },
              ]}
              actions={(row) => (
                <>
                  {checks && (
                    <Button {...small} onClick={() => check(row)}>
                      Check
                    </Button>
                  )}
                  {decides && (
                    <Button {...small} onClick={() => decideRequest(deeds, row, true)}>
                      Success
                    </Button>
                  )}
                  {decides && (
                    <Button {...small} kind="danger" onClick={() => decideRequest(deeds, row, false)}>
                      Failed
                    </Button>
                  )}
                </>
              )}
            />
            <div className="mt-2">
              <h2 className="font-semibold">Agent onboardings waiting ({agents.length})</h2>
              <p className="text-dense text-soft">
                IMB did not answer.{' '}
                {decides
                  ? 'Check the agent id in the IMB dashboard before deciding: never onboard the same person twice.'
                  : 'The administrator decides.'}
              </p>
            </div>
            <OfficeList
              label="Agent onboardings"
              rows={agents}
              count={false}
              empty="Nothing waiting."
              columns={[
                { head: 'User', key: 'username', phone: 'head' },
                { head: 'Fee', key: 'fee', phone: 'end' },
                { head: 'Date', key: 'date_time', phone: 'under' },
                { head: 'Note', key: 'remark', fills: true },
              ]}
              actions={(row) =>
                decides && (
                  <>
                    <Button {...small} onClick={() => onboard(deeds, row)}>
                      Onboarded
                    </Button>
                    <Button {...small} kind="danger" onClick={() => refuse(deeds, row)}>
                      Failed
                    </Button>
                  </>
                )
              }
            />
          </>
        )}
      </Loaded>
      {decides && !isAwaited(waiting) && (
        <>
          <BankDebugCard />
          {/* The page of charges sends the administrator here to change the prices. */}
          <BankSettingsCard />
        </>
      )}
      <DeedsShown of={deeds} />
    </div>
  );
}

/** Sends a decision with what was typed for it, and gives these words. */
const deciding =
  (action: string, { id, order_id }: Waiting, success: boolean, told = 'Failed and refunded.') =>
  async (typed: object) => {
    // This is the second step of a curried function: the row, the outcome and the words are fixed
    // when the question is put, and `typed` comes when it is confirmed. For a refused onboarding
    // the call carries `id`, `order_id` and decision 'failed'. For an accepted one, `typed` adds
    // `agent_id`. Typed fields are spread after the decision, so a field named `id` or `decision`
    // would replace the value above it.
    await callAdmin(action, {
      id,
      order_id,
      decision: success ? 'success' : 'failed',
      ...typed,
      _quiet: true,
    });
    // Reached only when the call has succeeded; a rejection goes on to whoever runs this, and the
    // words are never given. The default words suit both refusals, which is why those leave out
    // the fourth argument.
    return told;
  };

function decideRequest({ ask }: Deeds, row: Request, opened: boolean) {
  const { order_id, name, amount } = row;
  const title = `Account of ${name}`;
  // The outcome shapes the whole dialog: opening warns of the commission, failing names the sum to
  // be refunded and is marked as dangerous. The boolean passed to `deciding` must agree with the
  // branch, for it alone sets what the server is told.
  if (opened)
    ask({
      title,
      question: `Mark ${order_id} as OPENED? The up-line commission will be paid.`,
      action: 'Mark as opened',
      run: deciding('bank_resolve', row, true, 'Marked success.'),
    });
  else
    ask({
      title,
      question: `Mark ${order_id} as FAILED and refund ${formatMoney(amount)}?`,
      effect:
        'The customer can still finish on the bank page, and would then have the account for nothing: ask the shop first.',
      action: 'Fail and refund',
      danger: true,
      run: deciding('bank_resolve', row, false),
    });
}

/**
 * The field's name, `agent_id`, is meant to be the key under which the typed text joins the call,
 * so renaming it changes the request. It takes from 1 to 120 characters, hence an onboarding is
 * not confirmed without an id.
 */
const onboard = ({ ask }: Deeds, row: Onboarding) =>
  ask({
    title: 'Bank agent',
    question: `Mark ${row.username} as onboarded?`,
    effect: `The fee of ${formatMoney(row.fee)} goes to the main account.`,
    fields: [{ name: 'agent_id', label: 'IMB agent id', placeholder: 'IMB agent id', least: 1, most: 120 }],
    action: 'Onboarded',
    run: deciding('bank_agent_resolve', row, true, 'Onboarded.'),
  });

/**
 * Asks for nothing to be typed, unlike `onboard`, and uses the same server action with the
 * opposite decision.
 */
const refuse = ({ ask }: Deeds, row: Onboarding) =>
  ask({
    title: 'Bank agent',
    question: `Mark the onboarding of ${row.username} as FAILED and refund the fee?`,
    action: 'Fail and refund',
    danger: true,
    run: deciding('bank_agent_resolve', row, false),
  });
