/*
 * Holds the small parts that the signed-out screens are put together from. They keep no state:
 * words, targets and values come in through the props, and changes go back through callbacks. The
 * links use the router, so moving between these screens loads no new document.
 */
import { ArrowLeft, CircleCheck, Info, ShieldCheck } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { Link } from 'react-router';
import { CLASS } from '../../frame/classes.ts';
import { Button } from '../../kit/Button.tsx';

/** The one thing to do on a signed-out screen. */
export const AuthButton = (props: ComponentProps<typeof Button>) => (
  <Button size="large" full {...props} className={CLASS.signInButton} />
);

/** Give it the step as its `key`: then each one comes in with the animation. */
export const AuthPane = ({ children }: { children: ReactNode }) => (
  <div className="grid animate-rise gap-4">{children}</div>
);

/**
 * The title is the h1, so a screen should have just one of these. The children land in a paragraph
 * and must be inline content.
 */
export const AuthHeading = ({ title, children }: { title: string; children: ReactNode }) => (
  <div>
    <h1 className="font-semibold text-2xl">{title}</h1>
    <p className="text-soft">{children}</p>
  </div>
);

/**
 * `state` travels with the navigation and is read there by useLocation, as useSignIn does to fill
 * in the username.
 */
interface LinkProps {
  to: string;
  /** For the next page. */
  state?: unknown;
  children: ReactNode;
}

export const AuthLink = ({ to, state, children }: LinkProps) => (
  <Link to={to} state={state} className="reach font-semibold text-brand hover:underline">
    {children}
  </Link>
);

/**
 * Goes to a fixed route and not back in the history, so it also works for somebody who opened the
 * page directly.
 */
export const BackLink = ({ to, children }: { to: string; children: ReactNode }) => (
  <Link to={to} className="reach flex w-fit items-center gap-1.5 text-dense text-soft hover:text-ink">
    <ArrowLeft aria-hidden className="size-4" />
    {children}
  </Link>
);

/**
 * As a `status` it waits its turn in a screen reader, where ProblemCard's `alert` interrupts. The
 * span keeps text and links together as one flex item; without it the gap would open between them.
 */
export function AuthNotice({ kind, children }: { kind: 'ok' | 'info'; children: ReactNode }) {
  const Icon = kind === 'ok' ? CircleCheck : Info;
  return (
    <p
      role="status"
      className={`flex animate-rise gap-2.5 rounded-field px-3.5 py-3 text-dense ${kind === 'ok' ? 'bg-ok-tint text-ok' : 'bg-sunk text-ink'}`}
    >
      <Icon aria-hidden className="size-5 shrink-0" />
      <span>{children}</span>
    </p>
  );
}

/** People never see this field; who fills it is a program. */
export const HoneypotField = ({ value, onChange }: { value: string; onChange: (value: string) => void }) => (
  <input
    name="website"
    value={value}
    onChange={(event) => onChange(event.target.value)}
    tabIndex={-1}
    autoComplete="off"
    aria-hidden
    className="pointer-events-none absolute -left-[9999px] size-px opacity-0"
  />
);

/**
 * Fixed words: nothing about the connection or the step is read here.
 */
export const SecureNote = () => (
  <p className="flex items-center justify-center gap-1.5 text-faint text-xs">
    <ShieldCheck aria-hidden className="size-4" />
    256-bit encrypted connection · OTP protected
  </p>
);

/**
 * `pathLength` makes the tick count as 1 long, so a single dash of 1 covers it whatever its shape.
 * The animation waits 150ms and runs 450ms; `backwards` applies its first frame during the wait.
 * Screen readers skip the picture, so the screen has to say in words what succeeded.
 */
export const SuccessTick = () => (
  <svg
    viewBox="0 0 64 64"
    aria-hidden
    className="mx-auto mt-3 size-20 fill-none stroke-ok"
    strokeLinecap="round"
  >
    <circle cx="32" cy="32" r="31" className="fill-ok-tint stroke-none" />
    <path
      d="m20 33 8.5 8.5L45 25"
      pathLength={1}
      strokeWidth="4.5"
      strokeLinejoin="round"
      strokeDasharray="1"
      className="animate-[au-draw_450ms_150ms_var(--ease-calm)_backwards]"
    />
  </svg>
);
