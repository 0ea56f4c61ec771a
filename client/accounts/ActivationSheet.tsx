/*
 * Listens on the window for two events and opens a sheet that lists what the signed-in member
 * still needs before paying. One event opens it every time, the other at most once until the hash
 * changes. Opening also refreshes the session, and since the list is built from the session's user
 * at each render, an open sheet can turn from "Before you can pay" to "Your account is ready" by
 * itself.
 */
import { CircleCheck, CircleDashed } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useAppInfo } from '../frame/brand.ts';
import { useAuth } from '../frame/session.tsx';
import { Button } from '../kit/Button.tsx';
import { Sheet } from '../kit/Sheet.tsx';

/** Tells a member who tries to pay what his account still lacks. Anybody may raise `kavro:activate`. */
export function ActivationSheet() {
  const { user, refresh } = useAuth();
  const [open, setOpen] = useState(false);
  // A ref, not state: the listeners read its present value without being registered again, and
  // setting it draws nothing. Closing the sheet leaves it true, so `kavro:kyc` stays quiet for the
  // rest of the page.
  const told = useRef(false);

  useEffect(() => {
    // Marks the page as told for both events. After `kavro:activate` has opened the sheet, a
    // `kavro:kyc` on the same page does nothing, but a second `kavro:activate` opens it again.
    const show = () => {
      told.current = true;
      setOpen(true);
      // The office may have approved him since he signed in.
      void refresh();
    };
    // Looking around asks the service again and again: once for each page is enough.
    const showOnce = () => told.current || show();
    // Another page starts afresh. The support link in the sheet changes the hash too, so following
    // it closes the sheet.
    const leave = () => {
      told.current = false;
      setOpen(false);
    };
    window.addEventListener('kavro:activate', show);
    window.addEventListener('kavro:kyc', showOnce);
    window.addEventListener('hashchange', leave);
    // The same function objects must be passed here as above, or the old listeners would stay on
    // whenever `refresh` changes.
    return () => {
      window.removeEventListener('kavro:activate', show);
      window.removeEventListener('kavro:kyc', showOnce);
      window.removeEventListener('hashchange', leave);
    };
  }, [refresh]);

  // Without a user there is nothing to list. `open` stays as it is, so the sheet appears once a
  // user is there.
  if (!open || !user) return null;
  return (
    <Missing
      needs={[
        ['Account activation', user.activated, 'Opens your account for payments, once.'],
        ['Identity check (KYC)', user.kyc_status === 'Completed', 'Shows that the account is yours.'],
      ]}
      onClose={() => setOpen(false)}
    />
  );
}

type Need = readonly [name: string, done: boolean, reason: string];

function Missing({ needs, onClose }: { needs: readonly Need[]; onClose: () => void }) {
  const info = useAppInfo();
  // Both needs must be met: activated but with KYC "Submitted" gives true and false, so the sheet
  // still says "Before you can pay".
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
