/*
 * Draws a sheet that takes a four digit PIN or a fingerprint, then lays a waiting view over it
 * while the payment runs. What is typed and asked lives in the entry that pinEntry makes; it sends
 * each new view through `show`, and the component draws that view and passes keys, pad presses and
 * clicks back. The entry reads the caller's callbacks through a ref, so it can outlive a change of
 * props. Mounting opens the entry and unmounting closes it, so the owner controls the dialog by
 * rendering it or not.
 */
import { Dialog } from '@base-ui/react/dialog';
import { Fingerprint, LockKeyhole, X } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { latin_digits } from '../../contract/digits.ts';
import { CLASS } from '../frame/classes.ts';
import { Checkbox } from '../kit/Checkbox.tsx';
import { cx } from '../kit/cx.ts';
import { Facts } from '../kit/Facts.tsx';
import { firstField } from '../kit/focusFirstField.ts';
import { IconButton } from '../kit/IconButton.tsx';
import { NewPinForm } from '../kit/NewPinForm.tsx';
import { NumberPad } from '../kit/NumberPad.tsx';
import { PinDots } from '../kit/PinDots.tsx';
import { SecondTap } from '../kit/SecondTap.tsx';
import { useWayBack } from '../kit/useWayBack.ts';
import { PinBusy } from './PinBusy.tsx';
import { type Caller, EMPTY, pinEntry } from './pin-entry.ts';

export type { Credentials } from './pin-entry.ts';

interface Props extends Caller {
  title: string;
  /** What it does, where no amount and no lines say it. */
  note?: string;
  /** Under the amount: what is paid, and to whom. */
  lines?: readonly (readonly [label: string, value: ReactNode])[];
  /** As text, "₹299.00". */
  amount?: string | undefined;
  /** What leaves the wallet, where that is not the amount. */
  debit?: string | undefined;
  /**
   * A request, not a report: the dialog is drawn as open for as long as it is mounted, so nothing
   * closes until the owner stops rendering it.
   */
  onClose: () => void;
  /**
   * This and the note below are seen only while the view is busy. Both defaults speak of a
   * payment, so a caller that uses the PIN for something else passes its own; an explicit
   * undefined brings the default back.
   */
  busyTitle?: string;
  busyNote?: string | undefined;
}

/** Asks for the transaction PIN, or the fingerprint that stands for it, and hands it to the caller's own call. */
export function PinDialog({
  title,
  note,
  lines,
  amount,
  debit,
  onSubmit,
  onFail,
  onClose,
  busyTitle = 'Processing your payment',
  busyNote = 'Do not close or press back',
}: Props) {
  const [view, show] = useState(EMPTY);
  // Holds the callbacks of the latest render. The entry is made once, and without this it would go
  // on calling the first render's functions with the values they closed over.
  const caller = useRef<Caller>({ onSubmit, onFail });
  // The function form keeps later renders from building a second entry, which would know nothing
  // of the digits typed so far. It gets a getter and not the callbacks themselves, so they are
  // looked up at the moment of use.
  const [entry] = useState(() => pinEntry(() => caller.current, show));
  const popup = useRef<HTMLDivElement>(null);
  const wayBack = useWayBack(popup);

  // Without a dependency list this runs after every commit. A layout effect comes before the
  // passive effects of the same commit, so the ref is current by the time entry.open runs below.
  useLayoutEffect(() => {
    caller.current = { onSubmit, onFail };
  });
  useEffect(() => {
    void entry.open();
    // Handed over as a bare function, like digit, erase and renew further down, so none of them
    // may rely on `this`. Once closed, the entry must pay nothing, even if a digit or a
    // fingerprint is still under way.
    return entry.close;
  }, [entry]);
  // The popup itself takes the focus for PIN entry, because its onKeyDown hears a real keyboard
  // only while the focus is inside it. With the new PIN form the first field gets it, or the popup
  // if no field is found. While busy nothing is moved.
  useEffect(() => {
    // What had the keyboard's focus went away with the other view.
    if (!view.busy) ((view.renewing && firstField(popup.current)) || popup.current)?.focus();
  }, [view.busy, view.renewing]);

  function onKeyDown({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) {
    // The new PIN form has fields of its own, and a digit typed there must not count as one of the
    // old PIN. Combinations such as Ctrl+1 belong to the browser.
    if (view.renewing || ctrlKey || metaKey || altKey) return;
    const digit = latin_digits(key);
    // Names of other keys fail the pattern by their length: "7" is a digit, "F7" and "Tab" are
    // not. As \d matches 0 to 9 alone, a digit of another script counts only if latin_digits has
    // turned it into one of these.
    if (/^\d$/.test(digit)) entry.digit(digit);
    else if (key === 'Backspace') entry.erase();
  }

  return (
    <Dialog.Root
      open
      onOpenChange={(_, { reason }) => {
        // While busy, a press on the backdrop is dropped and the close button is disabled, but
        // Escape still reaches onClose. At other times each reason to close is passed on.
        if (!view.busy || reason === 'escape-key') onClose();
      }}
    >
      <Dialog.Portal>
        <Dialog.Backdrop
          forceRender
          className={cx(
            CLASS.sheetBackdrop,
            'fixed inset-0 z-sheet bg-veil transition-opacity starting:opacity-0',
          )}
        />
        <Dialog.Popup
          ref={popup}
          initialFocus={popup}
          finalFocus={wayBack}
          aria-label="Transaction PIN"
          onKeyDown={onKeyDown}
          className={cx(
            CLASS.modal,
            'fixed inset-x-0 bottom-0 z-sheet grid max-h-[96dvh] overflow-y-auto overscroll-contain rounded-t-sheet bg-card shadow-lift outline-none',
            'px-5 pt-5 low:pt-3 pb-[calc(16px+env(safe-area-inset-bottom))] transition duration-220 starting:translate-y-full',
            'wide:inset-0 wide:m-auto wide:h-fit wide:w-100 wide:rounded-sheet wide:pb-6 wide:starting:translate-y-3 wide:starting:opacity-0',
          )}
        >
          {/* Both views share one place, so that the dialog keeps its size. */}
          <div className={cx('col-start-1 row-start-1 text-center', view.busy && 'invisible')}>
            <span className="mx-auto grid size-12 place-items-center rounded-full bg-brand-tint text-brand low:hidden">
              <LockKeyhole aria-hidden className="size-6" />
            </span>
            <h2 className="mt-2 px-11 font-semibold text-xl low:mt-1">{title}</h2>
            {amount && <p className="figures font-semibold text-4xl">{amount}</p>}
            {debit && (
              <p className="text-dense text-soft">
                <b className="figures font-semibold text-ink">{debit}</b> leaves your wallet
              </p>
            )}
            {note && <p className="mt-1 text-balance text-soft">{note}</p>}
            {lines && lines.length > 0 && (
              <div className="mt-2 rounded-field bg-sunk px-3.5 text-left text-dense">
                <Facts rows={lines} />
              </div>
            )}
            {view.renewing ? (
              <NewPinForm action="Save PIN and go on" onChosen={entry.renewed}>
                <p className="mt-4 text-soft">{view.message || 'Choose a new PIN to go on.'}</p>
              </NewPinForm>
            ) : (
              <>
                {/* On one line: a low phone has none to spare. */}
                <p className="mt-3 text-soft low:mt-2">
                  Enter your 4 digit Transaction PIN{' '}
                  <button
                    type="button"
                    onClick={entry.renew}
                    className="reach whitespace-nowrap font-semibold text-brand text-dense hover:underline"
                  >
                    Forgot it?
                  </button>
                </p>
                {/* With large letters the lines above scroll away under the keys, not the keys out of reach. */}
                <div className="sticky bottom-0 -mx-5 bg-card px-5">
                  <PinDots filled={view.filled} bad={view.message !== ''} shake={view.shake} />
                  <p role="alert" className="min-h-5 font-medium text-bad text-dense">
                    {view.message}
                  </p>
                  <div className="mt-2">
                    <NumberPad
                      onDigit={entry.digit}
                      onDelete={entry.erase}
                      {...(view.fingerprint && {
                        extra: { icon: Fingerprint, label: 'Use fingerprint', onPress: entry.askFingerprint },
                      })}
                    />
                  </div>
                </div>
                {view.offer && !view.fingerprint && (
                  <div className="mx-auto mt-2 w-fit text-left text-dense">
                    <Checkbox
                      label="Use fingerprint / phone lock for next payments"
                      checked={view.accepted}
                      onChange={entry.accept}
                    />
                  </div>
                )}
              </>
            )}
          </div>
          {view.busy && <PinBusy title={busyTitle} amount={amount} note={busyNote} />}
          <IconButton
            icon={X}
            label="Close"
            disabled={view.busy}
            onClick={onClose}
            className={cx('absolute top-4 right-4 bg-sunk', view.busy && 'invisible')}
          />
        </Dialog.Popup>
        <SecondTap />
      </Dialog.Portal>
    </Dialog.Root>
  );
}
