/*
 * Draws the lock as a modal dialog with the member's greeting, an unlock button and a way out by
 * password. It decides nothing itself: the lock state and both actions come in as props, and it
 * stays open for as long as its parent keeps it mounted. Mounting opens the dialog and unmounting
 * closes it; in between, Escape, the cancel event and a close by the browser are each countered.
 */
import { Fingerprint, LockKeyhole, ShieldCheck } from 'lucide-react';
import { useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import type { SessionUser } from '../../../contract/account.ts';
import { CLASS } from '../../frame/classes.ts';
import { Button } from '../../kit/Button.tsx';
import { cx } from '../../kit/cx.ts';
import { personName } from '../../kit/people.ts';
import { Spinner } from '../../kit/Spinner.tsx';
import { Avatar } from '../../shell/Avatar.tsx';
import { BrandPlate } from '../../shell/BrandPlate.tsx';
import { greeting } from '../../shell/greeting.ts';

interface Props {
  user: SessionUser;
  /**
   * While true, the unlock button is disabled and shows a spinner; signing in with the password
   * stays possible.
   */
  verifying: boolean;
  /**
   * Also serves as the key of the status line, so a change builds that line anew and the shake
   * plays again. The lock hook resets it to false at the start of each attempt, which lets a
   * second failure shake like the first.
   */
  failed: boolean;
  unlock: () => void;
  signOut: () => void;
}

/** The browser's own modal dialog: it lies over everything, open dialogs included, and leaves nothing else usable. */
export function LockView({ user, verifying, failed, unlock, signOut }: Props) {
  const dialog = useRef<HTMLDialogElement>(null);

  // A layout effect runs before the browser paints, so the app is not seen for a moment without
  // the lock over it.
  useLayoutEffect(() => {
    const element = dialog.current!;
    // Needs the element to be in the document already, which holds here because React inserts it
    // before running layout effects.
    element.showModal();
    // A dialog below would take the key for itself and close.
    const keep = (event: KeyboardEvent) => {
      // Other keys pass untouched, so Tab and Enter still work on the buttons.
      if (event.key !== 'Escape') return;
      event.preventDefault();
      event.stopPropagation();
    };
    element.addEventListener('keydown', keep);
    // The browser delivers the close event later, not during this call. By then the element has
    // left the document, so the onClose handler finds nothing connected and does not open it
    // again.
    return () => {
      element.removeEventListener('keydown', keep);
      element.close();
    };
  }, []);

  // Placed directly under the body, so the styling of the app's own containers does not enclose
  // it. The heading takes the first word of the name, "Asha Rao" giving "Asha", and falls back to
  // "Welcome back" when the name is blank.
  return createPortal(
    <dialog
      ref={dialog}
      aria-label="App locked"
      onCancel={(event) => event.preventDefault()}
      // The browser closes a dialog that was asked twice.
      onClose={() => dialog.current?.isConnected && dialog.current.showModal()}
      // The phone's back button taps the topmost layer: this one stays.
      className={cx(
        CLASS.overlay,
        'm-0 h-dvh max-h-none w-full max-w-none flex-col items-center justify-between bg-page px-5 text-center text-ink outline-none open:flex',
        'pt-[calc(24px+env(safe-area-inset-top))] pb-[calc(24px+env(safe-area-inset-bottom))]',
      )}
    >
      <div className="flex w-full max-w-110 items-center justify-between">
        <BrandPlate />
        <span className="flex items-center gap-1.5 rounded-full bg-brand-tint px-3 py-1 font-semibold text-brand text-sm">
          <ShieldCheck aria-hidden className="size-4" />
          Secured
        </span>
      </div>
      <div className="animate-rise">
        <span className="relative mx-auto block w-fit">
          <Avatar user={user} className="size-24 text-4xl!" />
          <span className="absolute -right-1 -bottom-1 grid size-9 place-items-center rounded-full border-4 border-page bg-brand text-on-brand">
            <LockKeyhole aria-hidden className="size-4" />
          </span>
        </span>
        <p className="mt-5 text-soft">{greeting()}</p>
        <h1 className="font-semibold text-3xl">
          {personName(user.owner_name).trim().split(/\s+/)[0] || 'Welcome back'}
        </h1>
        <p
          key={String(failed)}
          role="status"
          className={cx('mt-2', failed ? 'animate-shake font-medium text-bad' : 'text-soft')}
        >
          {failed ? 'Could not verify. Tap to try again.' : 'Touch the sensor to unlock'}
        </p>
      </div>
      <div className="grid justify-items-center gap-3">
        <button
          type="button"
          aria-label="Unlock"
          disabled={verifying}
          onClick={unlock}
          className={cx(
            CLASS.button,
            'grid size-22 place-items-center rounded-full bg-brand text-on-brand shadow-lift transition hover:bg-brand-deep',
          )}
        >
          {verifying ? <Spinner className="size-9" /> : <Fingerprint aria-hidden className="size-11" />}
        </button>
        <p className="text-dense text-faint">Fingerprint or phone PIN</p>
        <Button kind="quiet" onClick={signOut}>
          Sign in with password
        </Button>
      </div>
    </dialog>,
    document.body,
  );
}
