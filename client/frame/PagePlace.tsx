import { useLayoutEffect, useRef } from 'react';
import { useLocation, useNavigationType } from 'react-router';

/** How far each entry of the history was scrolled when it was left. */
const places = new Map<number, number>();

const GROWS_WITHIN = 10_000;
const OWN_MOVES = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const;

/**
 * The browser goes back to the old place at once, and gets no farther than a page reaches that is still loading. This
 * goes there when the page has grown, unless the person has moved meanwhile.
 */
function returnTo(place: number, signal: AbortSignal, settled: () => void) {
  const growth = new ResizeObserver(() => {
    if (document.documentElement.scrollHeight - window.innerHeight < place) return;
    window.scrollTo(0, place);
    end();
  });
  const end = () => {
    growth.disconnect();
    settled();
  };
  growth.observe(document.getElementById('root')!);
  for (const move of OWN_MOVES) window.addEventListener(move, end, { once: true, passive: true, signal });
  setTimeout(end, GROWS_WITHIN);
  signal.addEventListener('abort', () => growth.disconnect());
}

/** A page that is opened begins at its top; on the way back it stands where it was left. */
export function PagePlace() {
  const { pathname, key } = useLocation();
  const kind = useNavigationType();
  const shown = useRef(pathname);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each entry of the history has a key
  useLayoutEffect(() => {
    const left = new AbortController();
    const { signal } = left;
    // The router numbers its entries. A link that goes around it opens a page too, and that one has no number.
    const entry: number | undefined = window.history.state?.idx;
    const keep = () => void (entry !== undefined && places.set(entry, window.scrollY));
    // Scrolling is told with the next picture, and on a slow phone the tap that leaves can come before that.
    const follow = () => {
      window.addEventListener('scroll', keep, { passive: true, signal });
      window.addEventListener('click', keep, { capture: true, signal });
    };

    const opened = kind !== 'POP' || entry === undefined;
    const place = opened ? undefined : places.get(entry);
    if (place) returnTo(place, signal, follow);
    else {
      if (opened && shown.current !== pathname) window.scrollTo(0, 0);
      keep();
      follow();
    }
    shown.current = pathname;
    return () => left.abort();
  }, [pathname, key, kind]);
  return null;
}
