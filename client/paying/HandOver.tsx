import { Dialog } from '@base-ui/react/dialog';
import { type ReactNode, useEffect } from 'react';
import { CLASS } from '../frame/classes.ts';
import { openPaymentPage } from '../frame/payment-page.ts';
import { Button, buttonLook } from '../kit/Button.tsx';
import { Spinner } from '../kit/Spinner.tsx';

interface Props {
  address: string;
  /** Whose page it is. */
  mark: ReactNode;
  title: string;
  text: string;
  onClose: () => void;
}

/** Long enough to be seen, so that nobody wonders where the app has gone. */
const SHOWN_MS = 350;

/** Takes the customer to a partner's page. It stays until that page is there, with a way on and a way out. */
export function HandOver({ address, mark, title, text, onClose }: Props) {
  useEffect(() => {
    const timer = setTimeout(() => openPaymentPage(address), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [address]);

  // The browser may keep the page as it was left, and the phone app lays the other one over it: on the way back nobody
  // is being taken anywhere.
  useEffect(() => {
    const seenAgain = () => document.hidden || onClose();
    window.addEventListener('pageshow', onClose);
    document.addEventListener('visibilitychange', seenAgain);
    return () => {
      window.removeEventListener('pageshow', onClose);
      document.removeEventListener('visibilitychange', seenAgain);
    };
  }, [onClose]);

  return (
    <Dialog.Root open onOpenChange={(open) => open || onClose()}>
      <Dialog.Portal>
        <Dialog.Popup
          className={`${CLASS.ownGo} fixed inset-0 z-100 grid place-items-center overflow-y-auto bg-page p-5 outline-none`}
        >
          <div className="grid w-full max-w-80 animate-rise justify-items-center gap-3 text-center">
            {mark}
            <Spinner dark className="my-3 size-9" />
            <Dialog.Title className="font-semibold text-2xl">{title}</Dialog.Title>
            <Dialog.Description className="mb-3 text-soft">{text}</Dialog.Description>
            <a
              href={address}
              className={buttonLook({ size: 'large', full: true })}
              onClick={(event) => {
                event.preventDefault();
                openPaymentPage(address);
              }}
            >
              Open now
            </a>
            <Button kind="quiet" full onClick={onClose}>
              Cancel
            </Button>
          </div>
        </Dialog.Popup>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
