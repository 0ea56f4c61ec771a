/*
 * Draws the card shared by the order watcher and the QR panel: a mark for the state, a title, an
 * optional text, and whatever the caller puts below.
 */
import type { ReactNode } from 'react';
import type { TopUpState } from '../../../contract/top-ups.ts';
import { CLASS } from '../../frame/classes.ts';
import { Card } from '../../kit/Card.tsx';
import { cx } from '../../kit/cx.ts';
import { StateMark } from '../../paying/StateMark.tsx';

interface Props {
  state: TopUpState;
  title: string;
  text?: string;
  children: ReactNode;
}

/** How a top-up stands. While it is open, the frame leaves the page as it is. */
export function PaymentState({ state, title, text, children }: Props) {
  // Only the mark, title and text are a status region, so a screen reader announces a change of
  // state but not the counter that ticks among the children.
  return (
    <Card className={cx('grid animate-rise grid-cols-1 gap-3', state === 'pending' && CLASS.paymentWatch)}>
      <div role="status" className="grid justify-items-center gap-1.5 text-center">
        <StateMark state={state} />
        <h2 className="font-semibold text-xl">{title}</h2>
        {text && <p className="wrap-anywhere max-w-md text-dense text-soft">{text}</p>}
      </div>
      {children}
    </Card>
  );
}
