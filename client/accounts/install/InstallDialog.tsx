/*
 * Covers a phone's whole screen with the request to install the app, in one of three shapes: a
 * button once the browser has made its offer, a short wait while the offer may still come, or the
 * steps by hand. It keeps no state, and the parent moves it from shape to shape through offered
 * and waiting. The way on in the browser appears only beside the steps by hand, and not on iOS.
 */
import { Dialog } from '@base-ui/react/dialog';
import { Download } from 'lucide-react';
import { Button } from '../../kit/Button.tsx';
import { inviterIn } from '../registration/inviter.ts';
import { AppIcon, InstallSteps } from './InstallSteps.tsx';

interface Props {
  ios: boolean;
  offered: boolean;
  /** The browser may still make its offer. */
  waiting: boolean;
  onInstall: () => void;
  onContinue: () => void;
}

export default function InstallDialog({ ios, offered, waiting, onInstall, onContinue }: Props) {
  const wait = waiting && !offered && !ios;
  // Exactly one of offered, wait and byHand is true. On Android, wait gives way to byHand when the
  // time is up, and an offer that comes even later still brings the button.
  const byHand = !offered && !wait;
  // An iPhone's installed app sees nothing of what the browser has kept.
  const inviter = ios && inviterIn(new URLSearchParams(location.hash.split('?')[1]));
  return (
    <Dialog.Root open>
      <Dialog.Portal>
        <Dialog.Popup
          aria-label="Install the app"
          className="fixed inset-0 z-110 grid place-items-center overflow-y-auto bg-linear-to-b bg-page from-brand-tint to-page p-5 outline-none"
        >
          <div className="grid w-full max-w-90 justify-items-center gap-4 rounded-sheet bg-card p-6 text-center shadow-lift">
            <AppIcon size={72} />
            <h2 className="font-semibold text-2xl">Install the Kavro app</h2>
            <Dialog.Description className="text-soft">
              Install the app on your phone to continue. It is free, takes a few seconds and opens full screen
              from your home screen.
            </Dialog.Description>
            {offered && (
              <Button size="large" full icon={Download} onClick={onInstall}>
                Install app
              </Button>
            )}
            {wait && (
              <p role="status" className="grid min-h-13 items-center text-soft">
                Getting the install ready...
              </p>
            )}
            {byHand && <InstallSteps ios={ios} thenOpen />}
            {inviter && (
              <p className="text-soft">
                A friend invited you. When you register in the app, enter the referral ID{' '}
                <b className="selectable font-semibold text-ink tabular-nums">{inviter}</b>.
              </p>
            )}
            {byHand && !ios && (
              <Button kind="plain" full className="py-2" onClick={onContinue}>
                This phone cannot install - continue in browser
              </Button>
            )}
          </div>
        </Dialog.Popup>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
