/*
 * The last screen of a registration shows the new login ID on a button that copies it, and hands
 * the same ID on to the page that comes next. Both ways out carry the username in the router's
 * state, typed as Arrival, so it does not show in the address. The way to the sign-in also names
 * HOME as the place to go to afterwards.
 */
import { Check, Copy } from 'lucide-react';
import { useNavigate } from 'react-router';
import { useCopied } from '../../kit/useCopied.ts';
import { type Arrival, HOME } from '../sign-in/sign-in-target.ts';
import { AuthButton, AuthHeading, AuthLink, SuccessTick } from '../signed-out/pieces.tsx';

/**
 * The texts serve as React keys in the list below, so no two may be the same.
 */
const NEXT = [
  'Look at every service for free',
  'Activate once, only when you want to pay',
  'Complete KYC once, before your first sale',
];

export function Registered({ username, mobile }: { username: string; mobile: string }) {
  const navigate = useNavigate();
  // What is copied is the bare username, without its label. `copied` picks both the icon and the
  // words beside it, so the two change together.
  const { copied, copy } = useCopied(username, 1_800);
  return (
    <>
      <SuccessTick />
      <AuthHeading title="You're in!">
        Your account is ready. Your login ID and password were sent to {mobile} by SMS.
      </AuthHeading>
      <button
        type="button"
        aria-label={`Copy login ID ${username}`}
        onClick={copy}
        className="flex items-center justify-between gap-3 rounded-field bg-brand-tint px-4 py-3 text-left"
      >
        <span>
          <span className="block text-dense text-soft">Your login ID</span>
          <span className="block font-semibold text-2xl text-brand tabular-nums">{username}</span>
        </span>
        <span role="status" className="flex items-center gap-1.5 text-dense text-soft">
          {copied ? <Check aria-hidden className="size-4" /> : <Copy aria-hidden className="size-4" />}
          {copied ? 'Copied' : 'Tap to copy'}
        </span>
      </button>
      <ul className="grid gap-2 text-dense">
        {NEXT.map((text) => (
          <li key={text} className="flex gap-2.5">
            <Check aria-hidden className="size-5 shrink-0 text-ok" />
            {text}
          </li>
        ))}
      </ul>
      <AuthButton onClick={() => navigate('/login', { state: { from: HOME, username } satisfies Arrival })}>
        Sign in
      </AuthButton>
      <p className="text-center text-dense text-soft">
        No SMS after a minute?{' '}
        <AuthLink to="/forgot" state={{ username } satisfies Arrival}>
          Choose a password yourself
        </AuthLink>
      </p>
    </>
  );
}
