/*
 * Shows the orders, tokens and PSA requests that are still waiting, all from one answer, with
 * buttons to check or end them. The buttons go through one `useDeeds`: `act` runs a check at once,
 * while `ask` is handed a decision built in `decisions.ts`. They share one `busy`, and the hook
 * gets the page's `reload`. What the reader may do settles which buttons, notes and columns
 * appear.
 */
import type { ApplicationService, ServiceOrder, WaitingOrders, WaitingPsa } from '../../contract/uti.ts';
import { usePermission } from '../frame/session.tsx';
import { Badge } from '../kit/Badge.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { personName } from '../kit/people.ts';
import { useLoad } from '../kit/useLoad.ts';
import { type Column, Who } from '../office/columns.tsx';
import { DeedsShown, useDeeds } from '../office/useDeeds.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { useDecides } from '../uti/desk/asking.ts';
import { RowButtons } from '../uti/desk/OrderButtons.tsx';
import { CountedList } from './CountedList.tsx';
import {
  clearRequest,
  confirmApplication,
  deliverTokens,
  failTokens,
  refundOrder,
} from './waiting/decisions.ts';

/**
 * The order of the keys is the order of the tables. Each key also picks its list out of the
 * answer, and the type demands a label for every service.
 */
const APPLICATIONS: Record<ApplicationService, string> = {
  uti: 'PAN 2.0',
  nsdl: 'NSDL e-KYC PAN',
  find: 'Find PAN',
};

/**
 * This and the two notes below are looked up by the words in `decider`, which are also shown on
 * the badge. Changing the words means changing them in all of these places.
 */
const CRON = {
  you: 'The cron settles these by itself; refund only a stuck one',
  'the administrator': 'The cron settles these by itself; the administrator refunds a stuck one',
};
const BY_HAND = {
  you: 'Decide by hand only when sure: success pays the up-line, failed refunds the user.',
  'the administrator': 'Only the administrator ends an order by hand.',
};
/**
 * Stands in for the cron's note when at least one order in the list has to be ended by hand.
 */
const NOTES = {
  you: 'What “Waits for you” ends only by your decision. The cron settles the others by itself; refund only a stuck one',
  'the administrator': 'The cron settles these by itself, but for what waits for the administrator',
};

/** `byHand` is who must end some of them, as the reader knows him. */
const columns = (byHand: keyof typeof NOTES | false): (Column<ServiceOrder> | false)[] => [
  { head: 'Order', key: 'order_id' },
  { head: 'Applicant', phone: 'head', cell: ({ name }) => personName(name) },
  { head: 'User', key: 'username', phone: 'under' },
  { head: 'Amount', key: 'amount', phone: 'end' },
  byHand && {
    head: 'Next',
    phone: 'end',
    // The column exists once one row needs a decision; the other rows leave their cell empty.
    cell: ({ by_hand }) => (by_hand ? <Badge tone="wait">Waits for {byHand}</Badge> : null),
  },
  { head: 'Date', key: 'date_time', phone: 'under' },
];

/**
 * A main text with a smaller line beneath it, to fit two values into one cell.
 */
const Under = ({ text, note }: { text: string; note: string }) => (
  <span className="block">
    {text} <small className="block font-normal text-faint text-xs">{note}</small>
  </span>
);

const EMPTY = 'Nothing waiting.';

/**
 * An empty answer still has to tell the reader something, hence the words of its own.
 */
const checkTokens = async (id: number) => (await callAdmin<string>('coupon_check', { id })) || 'Checked.';

/**
 * What is returned is the good news, and a refusal is thrown, so that the caller can tell the two
 * apart. The state `failed` throws with the server's message, `success` gives "Approved.", and any
 * other state counts as still open.
 */
async function checkRequest({ id, of_partner }: WaitingPsa) {
  // Only these two fields go to the server, not the whole row with the person's name and mobile
  // number.
  const request = { id, of_partner };
  const { state, message } = await callAdmin<Record<'state' | 'message', string>>('psa_check', request);
  if (state === 'failed') throw new Error(`Not approved. ${message}`);
  return state === 'success' ? 'Approved.' : 'Not approved yet.';
}

export default function AdminPending() {
  const waiting = useLoad(() => callAdmin<WaitingOrders>('pending_services', { _quiet: true }));
  const deeds = useDeeds(waiting.reload);
  const { act, ask, busy } = deeds;
  // Two separate rights: someone who may check but not decide sees "Check" on the tokens, yet
  // neither "Success" nor "Fail + refund".
  const [decides, checks] = [useDecides(), usePermission()('check_status')];
  const decider = decides ? 'you' : 'the administrator';
  return (
    <div className="grid grid-cols-1 gap-5">
      <Loaded of={waiting}>
        {(lists) => (
          <div className="grid grid-cols-1 gap-5">
            {(Object.entries(APPLICATIONS) as [ApplicationService, string][]).map(([type, label]) => {
              // Either false or the words for who decides. If one of three orders has `by_hand`
              // and the reader decides, this is "you": the note comes from `NOTES` and the column
              // "Next" appears. With no such order it is false, the note comes from `CRON` and the
              // column is left out.
              const byHand = lists[type].some(({ by_hand }) => by_hand) && decider;
              return (
                <CountedList
                  key={type}
                  label={label}
                  note={byHand ? NOTES[byHand] : CRON[decider]}
                  rows={lists[type]}
                  empty={EMPTY}
                  columns={columns(byHand)}
                  actions={(row) => (
                    <RowButtons
                      busy={busy}
                      of={[
                        decides && type === 'uti' && ['Success', () => ask(confirmApplication(row))],
                        decides && ['Refund', () => ask(refundOrder(type, row)), 'danger'],
                      ]}
                    />
                  )}
                />
              );
            })}
            <CountedList
              label="UTI tokens"
              note={`${checks ? '"Check" asks the provider now. ' : ''}${BY_HAND[decider]} Without a provider ref they are refunded after a day at most.`}
              rows={lists.tokens}
              empty={EMPTY}
              columns={[
                {
                  head: 'Order',
                  // The dash marks an order without a provider ref, the kind whose refund the note
                  // above speaks of.
                  cell: (row) => <Under text={row.order_id} note={`Provider ref ${row.ref_id || '-'}`} />,
                },
                {
                  head: 'User and PSA',
                  phone: 'head',
                  cell: (row) => <Under text={row.username} note={row.vle_id} />,
                },
                { head: 'Qty', key: 'qty', figures: true },
                { head: 'Amount', key: 'amount', phone: 'end' },
                { head: 'Date', key: 'date_time', phone: 'under' },
              ]}
              actions={(row) => (
                <RowButtons
                  busy={busy}
                  of={[
                    checks && ['Check', () => act(() => checkTokens(row.id))],
                    decides && ['Success', () => ask(deliverTokens(row))],
                    decides && ['Fail + refund', () => ask(failTokens(row)), 'danger'],
                  ]}
                />
              )}
            />
            <CountedList
              label="PSA requests"
              note="People who asked to become a PSA agent and are not approved yet"
              rows={lists.psa}
              keyOf={({ vle_id }) => vle_id}
              empty={EMPTY}
              columns={[
                { head: 'User', cell: (row) => <Who name={row.name} username={row.username} /> },
                { head: 'Mobile', key: 'mobile_no' },
                { head: 'VLE id', key: 'vle_id' },
                { head: 'State', key: 'state' },
              ]}
              actions={(row) => (
                <RowButtons
                  busy={busy}
                  of={[
                    checks && ['Check now', () => act(() => checkRequest(row))],
                    decides && ['Clear', () => ask(clearRequest(row))],
                  ]}
                />
              )}
            />
          </div>
        )}
      </Loaded>
      <DeedsShown of={deeds} />
    </div>
  );
}
