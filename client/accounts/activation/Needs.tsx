/*
 * Draws the two requirements for paying as a list, each row with a mark, a reason and its state at
 * the right. A finished row says Done, and an open one shows whatever stands between its tags, be
 * it a word or a link. Nothing is kept here, so the rows follow the flag and the status they are
 * given.
 */
import { CircleCheck, CircleDashed } from 'lucide-react';
import type { ReactNode } from 'react';

function Need({
  name,
  reason,
  done,
  children,
}: {
  name: string;
  reason: string;
  done: boolean;
  children: ReactNode;
}) {
  // The capital letter matters: JSX would read a lower-case name as an HTML tag and not as this
  // variable.
  const Mark = done ? CircleCheck : CircleDashed;
  const tone = done ? 'text-ok' : 'text-wait';
  return (
    <li className="flex items-center gap-3 py-3">
      <Mark aria-hidden className={`size-6 shrink-0 ${tone}`} />
      <span className="min-w-0 flex-1">
        <span className="block font-semibold">{name}</span>
        <span className="block text-dense text-soft">{reason}</span>
      </span>
      <span className={`shrink-0 font-semibold text-dense ${tone}`}>{done ? 'Done' : children}</span>
    </li>
  );
}

/** The two things that paying needs, and where each stands. */
export const Needs = ({ activated, kyc }: { activated: boolean; kyc: string }) => (
  <ul className="divide-y divide-line">
    <Need name="Account activation" reason="Opens your account for payments, once." done={activated}>
      Missing
    </Need>
    <Need
      name="Identity check (KYC)"
      reason={
        kyc === 'Submitted' ? 'Our office is reviewing your details.' : 'Shows that the account is yours.'
      }
      done={kyc === 'Completed'}
    >
      {kyc === 'Submitted' ? (
        'Under review'
      ) : (
        // The sheet stands outside the router.
        <a href="#/user/kyc" className="reach text-brand underline underline-offset-2">
          Complete KYC
        </a>
      )}
    </Need>
  </ul>
);
