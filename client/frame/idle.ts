import { forgetWithSession } from './caches.ts';
import { tabStorage } from './storage.ts';

const IDLE_AFTER = 15 * 60_000;
/** The last one is of a page that works through a list for him. */
const SIGNS_OF_LIFE = ['pointermove', 'keydown', 'click', 'touchstart', 'scroll', 'kavro:working'] as const;

/** Until when the person may stay away. A phone throws away a page that nobody looks at, and its timers with it. */
const BACK_BY = 'kavro_back_by';
forgetWithSession(() => tabStorage.remove(BACK_BY));

export function expectBackBy(time: number) {
  if (time > Number(tabStorage.get(BACK_BY))) tabStorage.set(BACK_BY, String(time));
}

/** Calls once when nobody has touched the page for 15 minutes; gives back how to stop watching. */
export function watchIdle(idle: () => void): () => void {
  const backBy = Number(tabStorage.get(BACK_BY)) || Number.POSITIVE_INFINITY;
  let last = Date.now() > backBy ? 0 : Date.now();
  let over = false;
  const check = () => {
    if (over || Date.now() - last <= IDLE_AFTER) return;
    over = true;
    idle();
  };
  // A device that slept for hours ran no timer: its first touch comes too late to count.
  const alive = () => {
    check();
    last = Date.now();
  };
  const follow = () => {
    check();
    if (!over) expectBackBy(last + IDLE_AFTER);
  };
  follow();
  const timer = setInterval(follow, 20_000);
  for (const sign of SIGNS_OF_LIFE) window.addEventListener(sign, alive, { passive: true });
  return () => {
    clearInterval(timer);
    for (const sign of SIGNS_OF_LIFE) window.removeEventListener(sign, alive);
  };
}
