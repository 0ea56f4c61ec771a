/*
 * Shows the reviews in a track that scrolls sideways, moved by a timer, the arrow buttons, the
 * dots, the keyboard or the visitor's own scrolling. `at` is the current card, and control runs in
 * two directions: goTo sets it and scrolls the track there, while followHand reads it back from
 * the scroll position. byHand says which direction is in force, so that the two don't work against
 * each other.
 */
import { ChevronLeft, ChevronRight, Star } from 'lucide-react';
import { type CSSProperties, type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { prefersReducedMotion, scrollBehavior } from '../../frame/motion.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { REVIEW_COLORS, REVIEWS } from '../page-content.ts';

const EVERY = 5_200;
/**
 * Equals the track's left padding (px-2). Taken off offsetLeft, it makes the first card scroll to
 * 0 and keeps the same margin before the others.
 */
const EDGE = 8;
/**
 * Must match gap-4 on the track, as followHand counts a card's width plus this gap as one step.
 */
const GAP = 16;
const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

/**
 * Takes the first two words at most: 'one two three' gives 'OT', and a single word gives one
 * letter.
 */
const initials = (name: string) =>
  name
    .split(' ', 2)
    .map((word) => word.charAt(0).toUpperCase())
    .join('');

export function ReviewCarousel() {
  const track = useRef<HTMLElement>(null);
  const [at, setAt] = useState(0);
  const [paused, setPaused] = useState(false);
  /** Whoever moved it with a finger goes on by himself. */
  const [touched, setTouched] = useState(false);
  /** The visitor moves the track himself, so the track tells the card and not the other way round. */
  const byHand = useRef(false);

  function goTo(card: number) {
    // Wraps at both ends. With five reviews, -1 becomes 4 and 5 becomes 0; adding the length first
    // matters because % keeps the minus sign in JavaScript.
    const next = (card + REVIEWS.length) % REVIEWS.length;
    const { left = 0 } = offsets(track.current!, next);
    // Has to come before scrollTo: a smooth scroll fires many scroll events, and followHand would
    // otherwise set `at` to each card passed on the way.
    byHand.current = false;
    track.current!.scrollTo({ left, behavior: scrollBehavior() });
    setAt(next);
  }
  // goTo is a new function at every render. The ref gives the timer the latest one without making
  // it a dependency, which would restart the timer each time.
  const newest = useRef(goTo);
  newest.current = goTo;

  // `at` is a dependency, so any change of card starts a full new interval, and a click isn't
  // followed at once by an automatic step. `touched` is never reset, so after a touch the timer
  // stays off until the component mounts again.
  useEffect(() => {
    if (paused || touched || prefersReducedMotion()) return;
    const timer = setInterval(() => {
      if (!document.hidden) newest.current(at + 1);
    }, EVERY);
    return () => clearInterval(timer);
  }, [paused, touched, at]);

  const followHand = () => {
    if (!byHand.current) return;
    const { scrollLeft } = track.current!;
    // The cards are equally wide, so the first one stands for all. With 350 px cards a step is 366
    // px: scrollLeft 732 gives card 2, and 920 gives 2.51, rounded to 3.
    const card = Math.round(scrollLeft / (offsets(track.current!, 0).width + GAP));
    // Keeps the index within the list, also when an elastic overscroll reports a position before
    // the start.
    setAt(Math.max(0, Math.min(REVIEWS.length - 1, card)));
  };
  const takeOver = () => {
    byHand.current = true;
  };
  // The browser's own step would leave half a review in sight.
  const onKeyDown = (event: KeyboardEvent) => {
    const step = STEPS[event.key];
    // Other keys, and arrows held with Alt or Meta, keep their browser meaning. Such a key may
    // scroll the track natively, so it counts as moving by hand and the dots follow.
    if (!step || event.altKey || event.metaKey) return takeOver();
    event.preventDefault();
    goTo(at + step);
  };

  return (
    <section
      aria-roledescription="carousel"
      aria-label="Reviews"
      onPointerEnter={({ pointerType }) => pointerType === 'mouse' && setPaused(true)}
      onPointerLeave={({ pointerType }) => pointerType === 'mouse' && setPaused(false)}
      onTouchStart={() => setTouched(true)}
      className="lp-rv"
    >
      <section
        ref={track}
        onScroll={followHand}
        onPointerDown={takeOver}
        onTouchStart={takeOver}
        onWheel={takeOver}
        onKeyDown={onKeyDown}
        onFocus={() => setPaused(true)}
        onBlur={() => setPaused(false)}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll only what has the focus
        tabIndex={0}
        aria-label="All reviews"
        className="scroll-quiet relative -mx-2 flex gap-4 overflow-x-auto rounded-sheet px-2 py-2"
      >
        {REVIEWS.map(({ name, role, text, lang }, place) => (
          <figure
            key={place}
            style={{ '--accent': REVIEW_COLORS[place % REVIEW_COLORS.length] } as CSSProperties}
            className="flex w-[min(84%,350px)] shrink-0 flex-col gap-4 rounded-card bg-card p-5 shadow-card"
          >
            <Stars />
            <blockquote lang={lang} className="text-pretty text-lg">
              {text}
            </blockquote>
            <figcaption className="mt-auto flex items-center gap-3">
              <span
                aria-hidden
                className="grid size-11 shrink-0 place-items-center rounded-full bg-accent-tint font-semibold text-accent"
              >
                {initials(name)}
              </span>
              <span>
                <b className="block font-semibold">{name}</b>
                <span className="text-dense text-soft">{role}</span>
              </span>
            </figcaption>
          </figure>
        ))}
      </section>
      <div className="mt-3 flex items-center justify-center gap-1">
        <IconButton icon={ChevronLeft} label="Previous review" onClick={() => goTo(at - 1)} />
        {REVIEWS.map((_, place) => (
          <button
            key={place}
            type="button"
            aria-label={`Review ${place + 1}`}
            aria-current={place === at || undefined}
            onClick={() => goTo(place)}
            className="reach group px-1.5 py-3"
          >
            <span className="block h-2 w-2 rounded-full bg-edge transition-all group-aria-current:w-6 group-aria-current:bg-brand" />
          </button>
        ))}
        <IconButton icon={ChevronRight} label="Next review" onClick={() => goTo(at + 1)} />
      </div>
    </section>
  );
}

/**
 * Relies on the cards being the track's only children, in the order of REVIEWS. offsetLeft counts
 * from the track because the track is `relative`.
 */
function offsets(track: HTMLElement, place: number) {
  const card = track.children[place] as HTMLElement;
  return { left: card.offsetLeft - EDGE, width: card.offsetWidth };
}

const Stars = () => (
  <span role="img" aria-label="5 out of 5 stars" className="flex gap-0.5 text-[#dd8f00]">
    {Array.from({ length: 5 }, (_, star) => (
      <Star key={star} aria-hidden className="size-4.5 fill-current" />
    ))}
  </span>
);
