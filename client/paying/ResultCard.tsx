import { type ComponentProps, type ReactNode, useEffect, useRef } from 'react';
import { CLASS } from '../frame/classes.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { cx } from '../kit/cx.ts';
import { Facts } from '../kit/Facts.tsx';
import { formatMoney } from '../kit/format.ts';
import { MoneyText } from '../kit/MoneyText.tsx';
import type { ResultPage } from '../receipt/build.ts';
import { ShareReceiptButton } from '../receipt/ShareReceiptButton.tsx';
import { RETURNED } from './PaymentProblem.tsx';
import type { Rupees } from './price.ts';
import type { Paid } from './purchase.ts';
import { StateMark } from './StateMark.tsx';

/** The heading of one state, and the sentence under it. A refusal's own words go before that sentence. */
type Words = readonly [title: string, text?: ReactNode];

export type ResultWords = { success: Words; pending: Words; failed?: Words };

interface Props {
  result: Omit<Paid, 'order'>;
  words: ResultWords;
  amount?: Rupees;
  /** Under the amount: what it was, and for whom. */
  about?: ReactNode;
  /** What was bought: a code, a PAN, the next step. */
  children?: ReactNode;
  facts: ComponentProps<typeof Facts>['rows'];
  /** On to the next customer. Plain where the card holds something more urgent. */
  next: { label: string; onClick: () => void; plain?: boolean };
  receipt?: Pick<ResultPage, 'title' | 'rows'>;
  /** One of many on a page: it takes neither the focus nor the page to its top. */
  still?: boolean;
}

/** How a purchase ended, and where the money is. */
export function ResultCard({ result, words, amount, about, children, facts, next, receipt, still }: Props) {
  const { state, message, held, returned } = result;
  const [title, text] = words[state] ?? ['Payment failed'];
  // A stored order often knows no more than "Recharge Failed", which is the heading.
  const reason = message.toLowerCase() === title.toLowerCase() ? '' : message;
  const said = ((state === 'failed' || held) && reason) || text;

  // The dialog that had the focus is gone; a screen reader goes on with the outcome.
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    if (still) return;
    scrollTo({ top: 0 });
    heading.current?.focus({ preventScroll: true });
  }, [still]);

  return (
    <section
      className={cx(
        'mx-auto grid w-full max-w-[520px] animate-rise grid-cols-1 gap-3',
        // While it is pending the page must go on asking.
        !still && state !== 'pending' && CLASS.saleEnd,
      )}
    >
      <div className="grid justify-items-center gap-1 pt-2 text-center">
        {/* In one line on a low screen, so that the button for the next customer is in sight there too. */}
        <div className="grid justify-items-center gap-3 low:flex low:items-center">
          <StateMark state={state} size="size-18 low:size-9" />
          <h2 ref={heading} tabIndex={-1} aria-live="polite" className="font-semibold text-2xl outline-none">
            {title}
          </h2>
        </div>
        {amount !== undefined && <MoneyText value={amount} size="hero" />}
        {about && <p className="text-soft">{about}</p>}
        {(said || state !== 'success') && (
          <p className="wrap-anywhere mt-1 max-w-sm text-balance text-soft">
            {said} {returned && <b className="mt-1 block font-semibold text-ok">{RETURNED}</b>}
            {state === 'pending' && (
              <b className="mt-1 block font-semibold text-ink">
                {held && 'Do not pay for it again. '}If it fails, the amount comes back to your wallet.
              </b>
            )}
          </p>
        )}
      </div>
      {children}
      <Card>
        <Facts rows={facts} />
      </Card>
      <Button kind={next.plain ? 'plain' : 'main'} size="large" full onClick={next.onClick}>
        {next.label}
      </Button>
      {receipt && (
        <ShareReceiptButton
          {...receipt}
          status={state}
          amount={amount === undefined ? '' : formatMoney(amount)}
        />
      )}
    </section>
  );
}
