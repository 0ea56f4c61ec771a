/*
 * Shows a sheet that offers a waiting build, and moves through three modes. Closing it in 'first'
 * records the postponement and leads to 'later', where the sheet stays hidden while an effect
 * keeps asking whether the delay is over and the moment is safe. Then the mode becomes 'forced',
 * from which no step in this component leads back, and the sheet offers only the update. Whether a
 * build is waiting comes from a store outside React, so the sheet opens only when that store says
 * so and the mode is not 'later'.
 */
import { Dialog } from '@base-ui/react/dialog';
import { type LucideIcon, RefreshCw, ShieldCheck, Sparkles, Zap } from 'lucide-react';
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { CLASS } from '../frame/classes.ts';
import {
  isPostponementOver,
  isSafeUpdateMoment,
  isUpdateAvailable,
  postponeUpdate,
  startedPostponed,
  updateNow,
  watchUpdate,
} from '../frame/updates.ts';
import { Button } from '../kit/Button.tsx';
import { SecondTap } from '../kit/SecondTap.tsx';

/**
 * Icon, title and text of each row. The title is also the React key, so no two rows may share one.
 */
const POINTS: [LucideIcon, string, string][] = [
  [Zap, 'Faster and smoother', 'Pages open quicker, less waiting'],
  [ShieldCheck, 'Safer payments', 'Latest security improvements'],
  [Sparkles, 'Fixes and improvements', 'Bugs fixed, recharge and wallet polished'],
];

/** Offers a new build once; whoever puts it off is asked again after a while, and then without a choice. */
export default function UpdateSheet() {
  // The first function subscribes and the second reads the current answer, which React reads again
  // whenever the store reports a change.
  const available = useSyncExternalStore(watchUpdate, isUpdateAvailable);
  // Where startedPostponed holds, the first offer is skipped and the sheet comes without a choice
  // at once.
  const [mode, setMode] = useState<'first' | 'later' | 'forced'>(startedPostponed ? 'forced' : 'first');
  const [updating, setUpdating] = useState(false);
  const forced = mode === 'forced';
  const sheet = useRef<HTMLDivElement>(null);

  // Timer and listener exist only while a build is waiting and has been put off; in the other
  // modes there is nothing to ask.
  useEffect(() => {
    if (!available || mode !== 'later') return;
    // Both conditions must hold at the same time. If the delay is over at an unsafe moment, the
    // mode stays and the next tick asks again.
    const ask = () => {
      if (isPostponementOver() && isSafeUpdateMoment()) setMode('forced');
    };
    // Browsers slow down timers in hidden tabs, so the listener below also asks as soon as the
    // page is shown again.
    const timer = setInterval(ask, 15_000);
    document.addEventListener('visibilitychange', ask);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', ask);
    };
  }, [available, mode]);

  // The quiet button and the dialog's own wishes to close both end here. When forced or updating
  // it changes nothing, and because open is computed from the mode, the dialog then stays on the
  // screen.
  const later = () => {
    if (forced || updating) return;
    postponeUpdate();
    setMode('later');
  };
  // While updating is set, 'Maybe later' is gone and later() refuses. It is cleared on success and
  // failure alike, so that the button works again if the page is still there.
  const update = () => {
    setUpdating(true);
    void updateNow().finally(() => setUpdating(false));
  };

  return (
    <Dialog.Root open={available && mode !== 'later'} onOpenChange={(open) => open || later()}>
      <Dialog.Portal>
        <Dialog.Backdrop
          forceRender
          className={`${CLASS.sheetBackdrop} fixed inset-0 z-toast bg-veil transition-opacity data-ending-style:opacity-0 data-starting-style:opacity-0`}
        />
        <Dialog.Popup
          ref={sheet}
          // Not its button: whoever is typing when the sheet comes would press it with the next Enter.
          initialFocus={sheet}
          aria-label="New version available"
          className={`${CLASS.modal} fixed inset-x-0 bottom-0 z-toast mx-auto max-h-[94dvh] max-w-[460px] overflow-y-auto rounded-t-sheet bg-card px-6 pt-2.5 pb-[calc(20px+env(safe-area-inset-bottom))] text-center shadow-lift outline-none transition duration-220 data-ending-style:translate-y-full data-starting-style:translate-y-full wide:inset-y-0 wide:my-auto wide:h-fit wide:rounded-sheet`}
        >
          <span aria-hidden className="mx-auto block h-1.5 w-10 rounded-full bg-line wide:invisible" />
          <span className="mx-auto mt-6 grid size-20 place-items-center rounded-full border-3 border-brand-tint">
            <img src="/brand/icon-192.png" alt="" width={64} height={64} className="rounded-full" />
          </span>
          <p className="mt-4 inline-block rounded-full bg-brand-tint px-3 py-1 font-semibold text-brand text-xs">
            {forced ? 'Update required' : 'New version'}
          </p>
          <h2 className="mt-2 font-semibold text-2xl text-balance">
            {forced ? 'Please update to continue' : 'A new Kavro is ready'}
          </h2>
          <p className="mt-2 text-soft text-pretty">
            {forced
              ? 'You are using an older version. Update now so recharge, wallet and payments keep working safely.'
              : 'Update now to get the latest features, faster pages and security fixes.'}
          </p>
          <ul className="my-5 grid gap-3 text-left">
            {POINTS.map(([Icon, title, text]) => (
              <li key={title} className="flex items-center gap-3">
                <span className="grid size-10 shrink-0 place-items-center rounded-field bg-brand-tint text-brand">
                  <Icon aria-hidden className="size-5" />
                </span>
                <span>
                  <b className="block font-semibold">{title}</b>
                  <span className="text-dense text-soft">{text}</span>
                </span>
              </li>
            ))}
          </ul>
          <Button size="large" full icon={RefreshCw} busy={updating} onClick={update}>
            {updating ? 'Updating…' : 'Update now'}
          </Button>
          {!forced && !updating && (
            <Button kind="quiet" full className="mt-1" onClick={later}>
              Maybe later
            </Button>
          )}
        </Dialog.Popup>
        <SecondTap />
      </Dialog.Portal>
    </Dialog.Root>
  );
}
