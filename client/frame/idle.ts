const IDLE_AFTER = 15 * 60_000;
const SIGNS_OF_LIFE = ['pointermove', 'keydown', 'click', 'touchstart', 'scroll'] as const;

/** Calls once when nobody has touched the page for 15 minutes; gives back how to stop watching. */
export function watchIdle(idle: () => void): () => void {
  let last = Date.now();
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
  const timer = setInterval(check, 20_000);
  for (const sign of SIGNS_OF_LIFE) window.addEventListener(sign, alive, { passive: true });
  return () => {
    clearInterval(timer);
    for (const sign of SIGNS_OF_LIFE) window.removeEventListener(sign, alive);
  };
}
