/*
 * A small bar fixed near the bottom of the screen that offers the app, with a sheet of
 * instructions behind it. The Install button either takes up the browser's own offer or opens the
 * sheet. Whether the bar stands at all is the parent's decision, and onLater tells it to put the
 * bar away.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import { takeInstallOffer } from '../../frame/install-offer.ts';
import { Button } from '../../kit/Button.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { AppIcon, InstallSteps } from './InstallSteps.tsx';

export default function InstallBar({
  ios,
  offered,
  onLater,
}: {
  ios: boolean;
  offered: boolean;
  onLater: () => void;
}) {
  const [explaining, setExplaining] = useState(false);
  // Closing the instructions leaves the bar standing, so they can be opened again.
  const close = () => setExplaining(false);

  async function install() {
    // Without an offer from the browser nothing can be started from here, so the steps by hand are
    // shown. With one, the bar is put away only if takeInstallOffer gives a truthy answer.
    if (!offered) setExplaining(true);
    else if (await takeInstallOffer()) onLater();
  }

  return (
    <>
      <section
        aria-label="Install app"
        className="fixed right-3 bottom-[calc(84px+env(safe-area-inset-bottom))] z-bar ml-3 flex animate-rise items-center gap-2.5 rounded-card bg-card py-2.5 pr-1 pl-3 shadow-lift side:bottom-3 print:hidden"
      >
        <AppIcon size={40} />
        <p className="min-w-0 text-soft text-xs">
          <b className="block font-semibold text-dense text-ink">Get the Kavro app</b>
          Faster, full screen and fingerprint unlock
        </p>
        <Button size="small" onClick={install}>
          Install
        </Button>
        <IconButton icon={X} label="Not now" onClick={onLater} />
      </section>
      <Sheet open={explaining} label="How to install" onClose={close}>
        <div className="grid justify-items-center gap-4">
          <AppIcon size={64} />
          <h2 className="font-semibold text-xl">Add Kavro to your phone</h2>
          <InstallSteps ios={ios} />
          <Button size="large" full onClick={close}>
            Got it
          </Button>
        </div>
      </Sheet>
    </>
  );
}
