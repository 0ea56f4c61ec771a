/*
 * Lists the offline applications of a period with their progress and what can be done about each.
 * OrdersOfDays hands over the rows and a reload, and each row becomes a card with its own
 * useAction, so a message stays with the application it belongs to. A check asks the server and
 * then reloads the list; a correction turns the held application into a draft and gives it to
 * onCorrect.
 */
import { RefreshCw } from 'lucide-react';
import type { HeldApplication, MemberApplication } from '../../../../contract/pan-offline.ts';
import { callApi } from '../../../frame/api.ts';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { EmptyState } from '../../../kit/EmptyState.tsx';
import { Facts } from '../../../kit/Facts.tsx';
import { dateText, formatMoney } from '../../../kit/format.ts';
import { ErrorBox, SuccessBox, WarningBox } from '../../../kit/MessageBox.tsx';
import { useAction } from '../../../kit/useAction.ts';
import { OrdersOfDays } from '../../../lists/DayHistory.tsx';
import { RETURNED } from '../../../paying/PaymentProblem.tsx';
import { RowShareButton } from '../../../receipt/RowShareButton.tsx';
import { AcknowledgementButton } from '../AcknowledgementButton.tsx';
import { type Stage, Track } from '../Track.tsx';
import { kindWords } from '../words.ts';
import { type Draft, draftOfHeld } from './draft.ts';

/**
 * The columns for the share button, built from key and heading, in the order written here.
 */
const SHARED = Object.entries({
  date_time: 'Date',
  kind: 'Application',
  name: 'Name',
  mobile: 'Mobile',
  order_id: 'Order',
  ack_no: 'Acknowledgement',
  pan_number: 'PAN',
  amount: 'Amount',
}).map(([k, h]) => ({ k, h }));

/**
 * Gives three stages, or four once proc is 'Ready'. Success without hold or proc means that the
 * form is still under way; with some proc, that stage is done. A hold takes the third place
 * whatever proc says. A status other than Success and Failed counts as confirming, so 'Pending'
 * gives ok, wait, none.
 */
function stagesOf({ status, hold, proc, issued_pan }: MemberApplication): Stage[] {
  const accepted = status === 'Success';
  const stages: Stage[] = [
    ['Submitted', 'ok'],
    accepted ? ['Acknowledged', 'ok'] : status === 'Failed' ? ['Failed', 'bad'] : ['Confirming', 'wait'],
    hold ? ['On hold', 'bad'] : ['Form ready', proc ? 'ok' : accepted ? 'wait' : 'none'],
  ];
  // The fourth stage is added after a hold as well, and carries the PAN itself once issued_pan is
  // filled.
  return proc === 'Ready'
    ? [...stages, [issued_pan ? `PAN ready: ${issued_pan}` : 'PAN ready', 'ok']]
    : stages;
}

type OnCorrect = { onCorrect: (draft: Draft) => void };

export const History = ({ onCorrect }: OnCorrect) => (
  <OrdersOfDays<MemberApplication> module="paampan" action="history">
    {(rows, reload) =>
      rows.length === 0 ? (
        <EmptyState
          title="No applications"
          text="Applications of this period will show here with their progress."
        />
      ) : (
        rows.map((row) => <Application key={row.id} row={row} reload={reload} onCorrect={onCorrect} />)
      )
    }
  </OrdersOfDays>
);

function Application({
  row,
  reload,
  onCorrect,
}: OnCorrect & { row: MemberApplication; reload: () => unknown }) {
  const { order_id, status, hold } = row;
  const { err, ok, run } = useAction();
  // The reload is awaited before the text is returned, so the card does not claim a checked status
  // while the old rows are still being replaced.
  async function check() {
    await callApi('paampan', 'check', { order_id });
    await reload();
    return 'Status checked.';
  }
  // The draft is filled from a call of its own and not from the row. If that call fails, onCorrect
  // is not reached and the error shows in this card.
  const correct = async () =>
    onCorrect(draftOfHeld(order_id, await callApi<HeldApplication>('paampan', 'get', { order_id })));
  // The hold is asked before the status, because a held application can still have the status
  // Success, and its reason is then what matters. A reason such as 'Photo unclear.' loses its full
  // stop, or the sentence would have two. The comparison hold > 0 gives React a boolean: a bare 0
  // would be printed among the buttons. The shared row says 'On hold' in place of its status for
  // the same reason as the warning.
  return (
    <Card
      title={row.name}
      note={`${kindWords(row.kind)} · ${row.mobile} · ${dateText(row.date_time)}`}
      action={<b className="figures font-semibold text-lg">{formatMoney(row.amount)}</b>}
    >
      <div className="grid grid-cols-1 gap-2 text-dense">
        <Track stages={stagesOf(row)} />
        {hold ? (
          <WarningBox>On hold: {row.hold_reason.replace(/\.$/, '')}. Correct it and send again.</WarningBox>
        ) : (
          status !== 'Success' && (
            <p className="text-soft">
              {row.remark}
              {status === 'Failed' && <b className="block font-semibold text-ok">{RETURNED}</b>}
            </p>
          )
        )}
        <Facts
          rows={[
            ['Order', order_id],
            ['Acknowledgement', row.ack_no],
            ['PAN', row.pan_number],
          ]}
        />
        <div className="flex flex-wrap gap-2">
          {status === 'Success' && hold > 0 && (
            <Button size="small" onClick={() => run(correct)}>
              Correct now
            </Button>
          )}
          {status === 'Success' && <AcknowledgementButton order_id={order_id} />}
          {status === 'Pending' && (
            <Button kind="plain" size="small" icon={RefreshCw} onClick={() => run(check)}>
              Check
            </Button>
          )}
          <RowShareButton
            row={{
              ...row,
              operator: 'NSDL Offline',
              kind: kindWords(row.kind),
              status: hold ? 'On hold' : status,
            }}
            cols={SHARED}
          />
        </div>
        <ErrorBox msg={err} />
        <SuccessBox msg={ok} />
      </div>
    </Card>
  );
}
