/*
 * Shows a Problem as an alert: what happened, what may help, buttons for what to do now and a code
 * to quote to support. With null it draws nothing. A button either goes to a route, taking `state`
 * along, or runs the function its action brings.
 */
import { CircleAlert } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { scrollBehavior } from '../../frame/motion.ts';
import { Button } from '../../kit/Button.tsx';
import { useCopied } from '../../kit/useCopied.ts';
import type { Problem } from './auth-problem.ts';

interface Props {
  problem: Problem | null;
  /** What the page behind an action is told. */
  state?: unknown;
}

export function ProblemCard({ problem, state }: Props) {
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const card = useRef<HTMLDivElement>(null);
  // The button that failed may stand at the end of a long form.
  useEffect(() => {
    // Depends on the object and not on its words: the same failure, built anew, scrolls the card
    // into view again.
    if (problem) card.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }, [problem]);
  // Must stay below the hooks, which have to run in the same order on every render.
  if (!problem) return null;
  const { title, text, tips, note, ref } = problem;
  // A link to the page one is already on would do nothing: on '/forgot' the "Forgot password?"
  // button is dropped. Actions with only `run` have no `to` and stay.
  const actions = problem.actions?.filter(({ to }) => to !== pathname);
  return (
    <div
      ref={card}
      role="alert"
      className="scroll-my-6 animate-rise rounded-field bg-bad-tint p-3.5 text-dense"
    >
      <p className="flex gap-2 font-semibold text-bad">
        <CircleAlert aria-hidden className="size-5 shrink-0" />
        {title}
      </p>
      <p className="mt-1">{text}</p>
      {tips && (
        <ul className="mt-2 list-disc space-y-1 pl-4 text-soft marker:text-bad">
          {tips.map((tip) => (
            <li key={tip}>{tip}</li>
          ))}
        </ul>
      )}
      {note && <p className="mt-2 font-medium">{note}</p>}
      {actions && (
        <p className="mt-3 flex flex-wrap gap-1 *:px-1.5 wide:gap-2 wide:*:px-3">
          {actions.map(({ label, to, run }) => (
            <Button
              key={label}
              kind="plain"
              size="small"
              onClick={() => (to ? navigate(to, { state }) : run?.())}
            >
              {label}
            </Button>
          ))}
        </p>
      )}
      {ref && <Reference key={ref} code={ref} />}
    </div>
  );
}

/**
 * 24 hours, in the time zone of the device, such as 14:05.
 */
const clockTime = () =>
  new Date().toLocaleTimeString('en-GB', { hour: '2-digit', minute: '2-digit', hour12: false });

function Reference({ code }: { code: string }) {
  // The initialiser runs once per mount, so the time stays that of the failure through later
  // renders and reads, say, "BAD_LOGIN · 14:05". The card gives the code as `key`, which mounts a
  // fresh one, with a fresh time, when another code follows.
  const [text] = useState(() => `${code} · ${clockTime()}`);
  const { copied, copy } = useCopied(text);
  return (
    <p className="mt-3 text-sm text-soft">
      Still stuck? Contact support and quote code{' '}
      <button
        type="button"
        onClick={copy}
        className="reach font-semibold underline decoration-dotted underline-offset-3"
      >
        {copied ? 'Copied ✓' : text}
      </button>
    </p>
  );
}
