/*
 * Turns an order's events into the short steps that its timeline shows. Neighbouring events that
 * say the same are first grouped, then stepsOf words each group, and a pending order gets one more
 * step about what happens next. Events must come oldest first: the first one sets the day against
 * which times are shortened, and earlier wallet movements decide how a later debit is worded.
 */
import type { DeskOrder, OrderEvent, OrderLogs } from '../../../contract/order-desk.ts';
import { dotted } from '../../kit/dotted.ts';
import { dateText, formatMoney } from '../../kit/format.ts';
import { statusTone, type Tone } from '../../kit/records.ts';

export type Step = {
  title: string;
  note?: string;
  tone?: Tone;
  /**
   * True only for the closing step of a pending order, which tells what is still to come.
   */
  ahead?: boolean;
  /** As it went over the wire. */
  raw?: string;
};

/** What is told as one step: the margins of one sale, or a question that brought the same answer again. */
function sameStep(one: OrderEvent, next: OrderEvent): boolean {
  // Only commissions in the same direction merge. Movements of the order's own money each stay a
  // step, so that no charge or refund disappears into another.
  if (one.kind === 'money' && next.kind === 'money')
    return one.commission && next.commission && one.side === next.side;
  return (
    one.kind === 'call' &&
    next.kind === 'call' &&
    one.what === 'Status' &&
    next.what === 'Status' &&
    one.provider === next.provider &&
    one.word === next.word
  );
}

/**
 * Compares only with the group before, so the order of events is kept. PENDING, PENDING, SUCCESS,
 * PENDING gives three groups, not two.
 */
function grouped(events: OrderEvent[]): OrderEvent[][] {
  const groups: OrderEvent[][] = [];
  for (const event of events) {
    const last = groups.at(-1);
    if (last && sameStep(last[0]!, event)) last.push(event);
    else groups.push([event]);
  }
  return groups;
}

const quoted = (text: string) => text && `"${text}"`;

function stepsOf(group: OrderEvent[], first: string, paidBefore: boolean): Step[] {
  // The latest event of a group gives the time and the words. Groups are never empty, as each
  // begins with an event.
  const event = group.at(-1)!;
  const at = clock(event.at, first);
  switch (event.kind) {
    case 'money': {
      if (event.commission) {
        // The group holds nothing but money already; the filter tells the compiler so. Amounts are
        // strings, and without Number the sum would join them as text.
        const shares = group.filter((one) => one.kind === 'money');
        const total = formatMoney(shares.reduce((sum, { amount }) => sum + Number(amount), 0));
        const title = event.side === 'credit' ? 'Commissions paid' : 'Commissions taken back';
        const people = shares.map(({ username, amount }) => `${username} ${formatMoney(amount)}`);
        return [{ title: `${title}: ${total}`, note: dotted(at, people.join(', ')) }];
      }
      const amount = formatMoney(event.amount);
      const debited = paidBefore ? `Charged again ${amount}` : `Wallet debited ${amount}`;
      const balance = event.balance !== null && `balance ${formatMoney(event.balance)}`;
      return [
        {
          title: event.side === 'debit' ? debited : `${amount} back in the wallet`,
          note: dotted(at, balance),
        },
      ];
    }
    case 'call': {
      const { what, provider, word, message, sent, came } = event;
      // An empty "came" means that nothing readable returned, and the step then has no wire text
      // to open.
      const answer: Step = came
        ? { title: `Answer: ${word || 'not understood'}`, note: dotted(at, quoted(message)), raw: came }
        : { title: 'No answer that could be read', note: at };
      // A word without a tone of its own is shown as waiting, so an unclear answer does not look
      // settled.
      answer.tone = statusTone(word) === 'none' ? 'wait' : statusTone(word);
      // Has to come before the general case below, which would claim that the order was sent.
      if (what === 'Recharge' && word === 'Not sent')
        return [{ ...answer, title: `Not sent to ${provider}` }];
      // One call gives two steps: the sending at "since" and the answer at "at". The gap between
      // them shows how long the provider took.
      if (what === 'Recharge')
        return [{ title: `Sent to ${provider}`, note: clock(event.since, first), raw: sent }, answer];
      // Here the call is a complaint or a status question. Only status questions merge, so the
      // count appears only with them.
      const asked = what === 'Dispute' ? `Complained to ${provider}` : `Asked ${provider}`;
      const times = group.length > 1 ? ` ${group.length} times` : '';
      return [
        { ...answer, title: `${asked}${times}: ${word || 'no clear answer'}`, raw: `${sent}\n\n${came}` },
      ];
    }
    case 'callback': {
      const { provider, proven, came } = event;
      const title = proven ? `${provider} called back` : `Report in the name of ${provider}, not proven`;
      return [{ title, note: at, raw: came }];
    }
    case 'moved': {
      const { why, provider } = event;
      const title = {
        backup: `Refused, so ${provider} is next`,
        resend: `Moved to ${provider} by hand`,
        turn: `${provider} has room for it now`,
      }[why];
      return [{ title, note: at, tone: why === 'backup' ? 'wait' : undefined }];
    }
    case 'decision': {
      // Cuts at the first ": " only, and the s flag lets the reason run over several lines.
      // "reject: no proof: none sent" gives "reject" and "no proof: none sent", told as "Dispute
      // rejected". Without a colon the reason is undefined and becomes empty.
      const [what, why] = event.words.split(/: (.*)/s);
      const done = event.action === 'recharge_force' ? `Made ${what}` : `Dispute ${what}ed`;
      return [{ title: `${done} by ${event.by}`, note: dotted(at, quoted(why ?? '')) }];
    }
  }
}

/** "15:04:05", with the day before it when that is not the day on which the order was placed. */
const clock = (at: string, first: string) =>
  at.slice(0, 10) === first.slice(0, 10) ? at.slice(11) : `${dateText(at.slice(0, 10))}, ${at.slice(11)}`;

/** An order's story in words, oldest first. */
export function orderSteps(
  {
    events,
    asked_again,
    scheduler_silent,
    of_older_portal,
  }: Pick<OrderLogs, 'events' | 'asked_again' | 'scheduler_silent' | 'of_older_portal'>,
  { status }: Pick<DeskOrder, 'status'>,
): Step[] {
  const first = events[0]?.at ?? '';
  let paid = false;
  const steps = grouped(events).flatMap((group) => {
    const event = group.at(-1)!;
    const told = stepsOf(group, first, paid);
    // Set after the group is told, so the first debit reads "Wallet debited" and one after an
    // earlier wallet movement reads "Charged again". Commissions do not count.
    paid ||= event.kind === 'money' && !event.commission;
    return told;
  });
  if (status === 'pending') {
    // A move counts too: once an order has moved on after "Not sent", that old answer no longer
    // says that it is waiting in line.
    const last = events.findLast(({ kind }) => kind === 'call' || kind === 'moved');
    // The first case that fits wins. An older portal's order comes first, and the scheduler's
    // silence is looked at only if the order would be asked about again.
    const [title, note] = of_older_portal
      ? ['Waits for a decision', 'nobody asks about it: the older portal sold it and knows its end']
      : last?.kind === 'call' && last.word === 'Not sent'
        ? ['Waits for its turn', 'or its money comes back within minutes']
        : !asked_again
          ? ['Waits for a report or a decision', 'its provider is not asked by itself']
          : scheduler_silent
            ? ['Not asked about at present', 'the scheduler has not called for ten minutes']
            : ['Asked again by itself', 'every few minutes'];
    steps.push({ title, note, tone: 'wait', ahead: true });
  }
  return steps;
}
