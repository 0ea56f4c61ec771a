import { anyOf, BACKDROPS, CLASS } from './classes.ts';
import { isPaymentOpen } from './paying.ts';

export const RELEASE_AT = 80;
const FARTHEST = 130;
const SHARE_OF_TRAVEL = 0.55;
const RELOAD_AFTER = 1200;

/** How far the indicator comes down for a finger that has moved so far. */
const pullOf = (travel: number) => Math.max(0, Math.min(travel * SHARE_OF_TRAVEL, FARTHEST));

/** What scrolls by itself keeps its own pulls, and a reload under an open dialog would lose what was typed. */
const KEEPS_PULLS = `${anyOf(CLASS.modal, CLASS.plans, CLASS.tableWrap, CLASS.codeBoxes)}, ${BACKDROPS}, textarea, select, [role=listbox]`;

export interface Pull {
  px: number;
  refreshing: boolean;
}
export const AT_REST: Pull = { px: 0, refreshing: false };

/** Follows the finger on the whole page and reloads it after a long enough pull; gives a function that stops it. */
export function followPulls(show: (pull: Pull) => void): () => void {
  let from: number | undefined;
  let px = 0;
  let reloading: ReturnType<typeof setTimeout> | undefined;

  const start = ({ touches, target }: TouchEvent) => {
    const [finger, another] = touches;
    const free =
      !reloading &&
      !another &&
      window.scrollY <= 0 &&
      !(target as Element).closest?.(KEEPS_PULLS) &&
      !isPaymentOpen();
    from = free ? finger?.clientY : undefined;
    // A second finger ends the pull of the first.
    if (!free && px) show(AT_REST);
    px = 0;
  };
  const move = ({ touches }: TouchEvent) => {
    if (from === undefined) return;
    px = pullOf(touches[0]!.clientY - from);
    show({ px, refreshing: false });
  };
  const end = () => {
    if (from === undefined) return;
    from = undefined;
    const reload = px >= RELEASE_AT && !isPaymentOpen();
    px = 0;
    if (!reload) return show(AT_REST);
    show({ px: RELEASE_AT, refreshing: true });
    reloading = setTimeout(() => {
      reloading = undefined;
      if (isPaymentOpen()) show(AT_REST);
      else location.reload();
    }, RELOAD_AFTER);
  };

  const stop = new AbortController();
  const options = { passive: true, signal: stop.signal };
  document.addEventListener('touchstart', start, options);
  document.addEventListener('touchmove', move, options);
  document.addEventListener('touchend', end, options);
  document.addEventListener('touchcancel', end, options);
  return () => {
    stop.abort();
    clearTimeout(reloading);
  };
}
