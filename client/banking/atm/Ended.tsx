/*
 * Shows how a withdrawal ended, with a mark, a heading and the caller's text, and offers the next
 * one. The state picks the heading and its colour.
 */
import { Button } from '../../kit/Button.tsx';
import type { PaidState } from '../../paying/purchase.ts';
import { StateMark } from '../../paying/StateMark.tsx';
import './atm.css';

/** "pending" when nobody could tell us: the customer may well have paid. */
export type Ending = { state: PaidState; text: string };

const HEADINGS: Record<PaidState, [words: string, colour: string]> = {
  success: ['Paid', 'text-ok'],
  failed: ['Not paid', 'text-bad'],
  pending: ['Not confirmed', 'text-wait'],
};

/**
 * Twelve steps of 30 degrees make a full circle, while the hue repeats after four sparks: number 5
 * stands at 150 degrees with hue 450, the same as 90. The angles all differ, so they can serve as
 * keys below.
 */
const SPARKS = Array.from({ length: 12 }, (_, at) => ({
  rotate: `${at * 30}deg`,
  background: `hsl(${at * 90} 70% 55%)`,
}));

export function Ended({ state, text, onNext }: Ending & { onNext: () => void }) {
  const [heading, colour] = HEADINGS[state];
  return (
    <div className="grid animate-rise justify-items-center gap-2 pt-2 text-center">
      <span className="relative">
        <StateMark state={state} size="size-18" />
        {state === 'success' &&
          SPARKS.map((style) => <span key={style.rotate} className="atm-spark" style={style} />)}
      </span>
      <div role="alert">
        <h3 className={`font-semibold text-3xl ${colour}`}>{heading}</h3>
        <p className="mt-1 mb-3 max-w-sm text-balance text-lg">{text}</p>
      </div>
      <Button size="large" full onClick={onNext}>
        New withdrawal
      </Button>
    </div>
  );
}
