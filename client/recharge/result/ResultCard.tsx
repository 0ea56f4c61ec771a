/*
 * Draws the whole result page of a recharge. The state picks title, icon and colours from one
 * table, and it also decides on the celebration, the codes, the margin and the words about the
 * money. On opening, the page scrolls up, moves the focus to the heading and reports the outcome
 * to the notifications. The same figures then go into the receipt that can be shared.
 */
import { Check, Clock, type LucideIcon, X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { toldOnScreen } from '../../inbox/notifications.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { cx } from '../../kit/cx.ts';
import { Facts } from '../../kit/Facts.tsx';
import { dateText, formatMoney } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { ShareReceiptButton } from '../../receipt/ShareReceiptButton.tsx';
import type { RechargeResult, RechargeState } from '../answers.ts';
import { KINDS, type Kind } from '../kinds.ts';
import { Celebration } from './Celebration.tsx';
import { GooglePlayCodes } from './GooglePlayCodes.tsx';

/**
 * `notice` is needed only where the notification is worded differently from the title on the page.
 */
type Look = { title: string; notice?: string; icon: LucideIcon; look: string };

/**
 * Being a `Record` over the states, the table must have an entry for each of them, so a new state
 * does not compile until it has its look here.
 */
const LOOKS: Record<RechargeState, Look> = {
  success: { title: 'Recharge successful', icon: Check, look: 'bg-ok-tint text-ok' },
  failed: { title: 'Recharge failed', icon: X, look: 'bg-bad-tint text-bad' },
  pending: {
    title: 'Recharge pending',
    notice: 'Recharge in process',
    icon: Clock,
    look: 'bg-wait-tint text-wait',
  },
};

interface Props {
  kind: Kind;
  result: RechargeResult;
  onNew: () => void;
}

/** How it ended, and where the money is. */
export function ResultCard({ kind, result, onNew }: Props) {
  const { state, number, operator, ref_id, order_id, balance } = result;
  // `title` has to be unpacked before `notice`, which falls back on it: success gives "Recharge
  // successful" for both, pending has its own "Recharge in process". `Icon` needs its capital, as
  // JSX takes a lower-case tag for an HTML element.
  const { title, notice = title, icon: Icon, look } = LOOKS[state];
  // This text is for the receipt; the page itself gives the raw amount to `MoneyText`.
  const amount = formatMoney(result.amount);
  // Signs, commas and spaces are stripped before the conversion: "₹ 1,020.40" becomes 1020.4.
  // Zero, a negative figure or NaN fails the `margin > 0` below, and the row gets `false` in place
  // of an amount.
  const margin = Number(result.cashback.replace(/[^\d.-]/g, ''));

  // The dialog that had the focus is gone; a screen reader goes on with the outcome.
  const heading = useRef<HTMLHeadingElement>(null);
  // Runs once, on opening. A plain focus could scroll the page to the heading and undo the jump to
  // the top, hence `preventScroll`. The heading can take the focus only because of its `tabIndex`
  // of -1, which still keeps it out of the tab order.
  useEffect(() => {
    scrollTo({ top: 0 });
    heading.current?.focus({ preventScroll: true });
  }, []);
  // Kept apart from the effect above, so that a changed outcome is reported again without moving
  // the page or the focus.
  useEffect(() => toldOnScreen(notice, number), [notice, number]);

  // Codes and margin depend on success, while order ID, reference and balance are listed in each
  // state. The balance stands on the page and in the receipt, so a change to its format has to be
  // made in both.
  return (
    <section className="mx-auto grid max-w-[520px] animate-rise grid-cols-1 gap-3">
      {state === 'success' && <Celebration />}
      <div className="grid justify-items-center gap-1 pt-2 text-center">
        {/* In one line on a low screen, so that the button for the next customer is in sight there too. */}
        <div className="grid justify-items-center gap-3 low:flex low:items-center">
          <span className={cx('grid size-18 place-items-center rounded-full low:size-9', look)}>
            <Icon aria-hidden className="size-1/2" strokeWidth={2.5} />
          </span>
          <h2 ref={heading} tabIndex={-1} aria-live="polite" className="font-semibold text-2xl outline-none">
            {title}
          </h2>
        </div>
        <MoneyText value={result.amount} size="hero" />
        <p className="text-soft">
          {operator} · <GroupedNumber number={number} />
        </p>
        <Explanation result={result} />
      </div>
      {state === 'success' && <GooglePlayCodes codes={result.codes ?? []} />}
      <Card>
        <Facts
          rows={[
            ['Order ID', order_id],
            ['Reference', ref_id],
            ['Your margin', state === 'success' && margin > 0 && <MoneyText value={margin} side="credit" />],
            ['Wallet balance', formatMoney(balance)],
          ]}
        />
      </Card>
      <Button size="large" full onClick={onNew}>
        New recharge
      </Button>
      <ShareReceiptButton
        title={KINDS[kind].receipt}
        status={state}
        amount={amount}
        rows={[
          ['Operator', operator],
          [KINDS[kind].number, number],
          ['Order ID', order_id],
          ['Reference', ref_id],
          ['Date', dateText(result.date_time)],
          ['Wallet balance', formatMoney(balance)],
        ]}
      />
    </section>
  );
}

/**
 * Says what became of the money when the recharge did not succeed straight away. The wording must
 * follow the state exactly, as the member may pay again or repay a customer because of it.
 */
function Explanation({ result: { state, message } }: Pick<Props, 'result'>) {
  if (state === 'success') return null;
  // While the operator is still working, the refund is only a condition: the amount comes back if
  // it fails. To say that it is back already would be wrong here.
  if (state === 'pending')
    return (
      <p className="mt-1 max-w-sm text-balance text-soft">
        The operator is still processing it. The status updates by itself; check the history in a few minutes.
        <b className="mt-1 block font-semibold text-ink">
          If it fails, the amount comes back to your wallet.
        </b>
      </p>
    );
  // Only a failed recharge gets this far. The message that came with the result goes first, and an
  // empty one is replaced by the general sentence. The line on the returned amount follows in both
  // cases.
  return (
    <p className="mt-1 max-w-sm text-balance">
      <span className="text-soft">{message || 'The operator could not complete this recharge.'}</span>{' '}
      <b className="mt-1 block font-semibold text-ok">The amount has been returned to your wallet.</b>
    </p>
  );
}
