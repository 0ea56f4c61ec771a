import { CircleCheck, CircleDashed } from 'lucide-react';
import type { SessionUser } from '../../../contract/account.ts';
import { useAppInfo } from '../../frame/brand.ts';
import { Button } from '../../kit/Button.tsx';
import { Sheet } from '../../kit/Sheet.tsx';

type Need = readonly [name: string, done: boolean, reason: string];

/** What an account still lacks before it can pay. */
export default function MissingSheet({ user, onClose }: { user: SessionUser; onClose: () => void }) {
  const info = useAppInfo();
  const needs: Need[] = [
    ['Account activation', user.activated, 'Opens your account for payments, once.'],
    ['Identity check (KYC)', user.kyc_status === 'Completed', 'Shows that the account is yours.'],
  ];
  const ready = needs.every(([, done]) => done);
  return (
    <Sheet
      title={ready ? 'Your account is ready' : 'Before you can pay'}
      onClose={onClose}
      footer={
        <Button size="large" full onClick={onClose}>
          {ready ? 'Continue' : 'Not now, keep looking'}
        </Button>
      }
    >
      <p className="text-soft">
        {ready
          ? 'You can pay for services now. Please try again.'
          : 'You can look at every service. Paying for them needs both of these:'}
      </p>
      <ul className="mt-3 divide-y divide-line">
        {needs.map(([name, done, reason]) => (
          <li key={name} className="flex items-center gap-3 py-3">
            {done ? (
              <CircleCheck aria-hidden className="size-6 shrink-0 text-ok" />
            ) : (
              <CircleDashed aria-hidden className="size-6 shrink-0 text-wait" />
            )}
            <span className="min-w-0 flex-1">
              <span className="block font-semibold">{name}</span>
              <span className="block text-dense text-soft">{reason}</span>
            </span>
            <span className={`font-semibold text-dense ${done ? 'text-ok' : 'text-wait'}`}>
              {done ? 'Done' : 'Missing'}
            </span>
          </li>
        ))}
      </ul>
      {!ready && (
        <p className="mt-2 rounded-field bg-sunk p-3.5 text-dense">
          Our office completes them for you.{' '}
          {info?.web_mob1 ? (
            <>
              Call{' '}
              <a href={`tel:+91${info.web_mob1}`} className="figures font-semibold text-brand">
                +91 {info.web_mob1}
              </a>{' '}
              and give your username.
            </>
          ) : (
            <a href="#/user/support" className="font-semibold text-brand">
              Write to support
            </a>
          )}
        </p>
      )}
    </Sheet>
  );
}
