/*
 * Shows the shop's services and, when gift cards are on, the gift slides behind them as one row
 * that scrolls sideways. The slides are built anew on each render from the `services` prop and the
 * loaded gift answer. useTrack holds the position that the row, the dots and the timer share, and
 * useAdvance moves it on; a touch or a picked dot holds that timer back. ItemMark is exported
 * because the shop strip shows its stores with the same round mark.
 */
import { ArrowRight } from 'lucide-react';
import { type CSSProperties, useState } from 'react';
import { Link } from 'react-router';
import { callApi } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { cx } from '../../kit/cx.ts';
import { counted } from '../../kit/format.ts';
import { SlideDots } from '../../kit/SlideDots.tsx';
import { useAdvance } from '../../kit/useAdvance.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { useTrack } from '../../kit/useTrack.ts';
import { SLIDE_ART } from './slide-art.tsx';
import { type GiftSlides, giftSlides, SLIDE_STYLES, type Slide } from './slides.ts';
import { MOVING } from './useRestOffScreen.ts';

/**
 * Longer than the usual 4_500 between two slides, so that a slide somebody has just chosen stays a
 * little longer.
 */
const AFTER_TOUCH = 6_000;

export function ServicesSlider({ giftOn, services }: { giftOn: boolean; services: Slide[] }) {
  const { user } = useAuth();
  // A failed call counts as no gift slides: the catch turns it into null, and the services still
  // show. With `giftOn` false nothing is asked at all. The username in the key keeps the answers
  // of two accounts apart.
  const gifts = useLoad<GiftSlides | null>(
    async () => (giftOn ? callApi<GiftSlides>('gift', 'slides', { _quiet: true }).catch(() => null) : null),
    [giftOn],
    `home_gift_slides_${user?.username}`,
  );
  // `giftOn` is tested here too, so gift slides go as soon as it turns false, whatever answer is
  // still held. The slides are keyed by `key`, which must therefore differ between both sources.
  const slides = [...services, ...(giftOn ? giftSlides(gifts.data) : [])];
  const { at, track, place, onScroll, goTo } = useTrack();
  // The remainder leads from the last slide back to the first: of 4 slides, place 3 gives (3 + 1)
  // % 4 = 0. One slide has nowhere to go, and none would make the remainder NaN, so the third
  // argument is false for both.
  const rest = useAdvance(() => goTo((place() + 1) % slides.length), 4_500, slides.length > 1);
  // Stands below the hooks, since React needs the same hooks called on each render, also when the
  // slides come later.
  if (!slides.length) return null;
  return (
    <section aria-label="Cards, loans, travel and gift cards" className="min-w-0" {...MOVING}>
      <div
        ref={track}
        onScroll={onScroll}
        onTouchStart={() => rest(Number.POSITIVE_INFINITY)}
        onTouchEnd={() => rest(AFTER_TOUCH)}
        onTouchCancel={() => rest(AFTER_TOUCH)}
        className="scroll-quiet flex snap-x snap-mandatory overflow-x-auto rounded-card shadow-card *:w-full *:shrink-0 *:snap-start"
      >
        {slides.map((slide, number) => (
          <ServiceSlide key={slide.key} slide={slide} current={number === at} />
        ))}
      </div>
      <SlideDots
        count={slides.length}
        at={at}
        onPick={(number) => {
          goTo(number);
          // Without this the timer could move on right after the pick.
          rest(AFTER_TOUCH);
        }}
      />
    </section>
  );
}

function ServiceSlide({ slide, current }: { slide: Slide; current: boolean }) {
  // `items` gives at most four marks, while the number beside them is `count`, so 12 offers with
  // 12 items show four marks and a count of 12. A slide without `to` opens the shop at its key:
  // 'loans' leads to /user/shop?svc=loans.
  const { key, title, sub, count, items, to, gift } = slide;
  // An unknown key borrows the look of the cards slide, yet shows no drawing, as SLIDE_ART has no
  // such fallback.
  const { tag, colors } = SLIDE_STYLES[key] ?? SLIDE_STYLES.cards!;
  return (
    <Link
      to={to ?? `/user/shop?svc=${key}`}
      aria-current={current || undefined}
      style={{ '--from': colors[0], '--till': colors[1] } as CSSProperties}
      className="home-promo relative overflow-hidden p-4 text-white -outline-offset-4 outline-white wide:px-6"
    >
      <span aria-hidden className="absolute top-3 right-3 w-28 wide:right-8 wide:w-36">
        {SLIDE_ART[key]}
      </span>
      <span className="rounded-full bg-black/25 px-2.5 py-1 font-medium text-xs">{tag}</span>
      <b className="mt-2 block max-w-[62%] font-semibold text-xl">{title}</b>
      <span className="block max-w-[62%] text-sm text-white/90">{sub}</span>
      <span className="mt-4 flex items-center gap-3">
        <span className="flex">
          {items.slice(0, 4).map((item, place) => (
            <ItemMark key={item.id} name={item.name} image={item.image} first={place === 0} />
          ))}
        </span>
        <span className="text-sm">{counted(count, gift ? 'brand' : 'offer')}</span>
        <span className="ml-auto inline-flex items-center gap-1.5 rounded-full bg-white px-3.5 py-2 font-semibold text-[var(--from)] text-dense">
          Open
          <ArrowRight aria-hidden className="size-4" />
        </span>
      </span>
    </Link>
  );
}

/**
 * The first letter lies beneath and the picture covers it with its own white ground, so the letter
 * serves while the picture loads and when there is none. `first` leaves out the negative margin
 * that makes marks in a row overlap.
 */
export function ItemMark({ name, image, first }: { name: string; image: string; first?: boolean }) {
  // Taking a broken picture away uncovers the letter again.
  const [failed, setFailed] = useState(false);
  return (
    <span
      aria-hidden
      className={cx(
        'relative grid size-9 place-items-center overflow-hidden rounded-full bg-white font-semibold text-[#0b1f1d] text-dense ring-2 ring-white/70',
        !first && '-ml-2.5',
      )}
    >
      {name.charAt(0)}
      {image && !failed && (
        <img
          src={image}
          alt=""
          loading="lazy"
          onError={() => setFailed(true)}
          className="absolute inset-0 size-full bg-white object-contain"
        />
      )}
    </span>
  );
}
