import { forgetWithSession } from './caches.ts';
import { tabStorage } from './storage.ts';

const IDLE_AFTER = 15 * 60_000;
const SIGNS_OF_LIFE = ['pointermove', 'keydown', 'click', 'touchstart', 'scroll'] as const;

/** Phones throw away a page that nobody looks at. One that is loaded anew after this time has been idle. */
const AWAITED = 'kavro_awaited';
forgetWithSession(() => tabStorage.remove(AWAITED));

export function awaitUntil(time: number) {
  if (time > Number(tabStorage.get(AWAITED))) tabStorage.set(AWAITED, String(time));
}

/** Calls once when nobody has touched the page for 15 minutes; gives back how to stop watching. */
export function watchIdle(idle: () => void): () => void {
  const awaited = Number(tabStorage.get(AWAITED));
  let last = awaited && awaited < Date.now() ? awaited - IDLE_AFTER : Date.now();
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
    if (!over) awaitUntil(last + IDLE_AFTER);
  };
  follow();
  const timer = setInterval(follow, 20_000);
  for (const sign of SIGNS_OF_LIFE) window.addEventListener(sign, alive, { passive: true });
  return () => {
    clearInterval(timer);
    for (const sign of SIGNS_OF_LIFE) window.removeEventListener(sign, alive);
  };
}
