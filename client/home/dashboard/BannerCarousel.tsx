/*
 * Shows one row of slides that snap into place, filled from the server's banners or, if none is
 * usable, from the built-in promotions. The track hook supplies the current position and the way
 * to move, and the timer hook calls it for the next slide. Touching the row delays the timer.
 */
import { Link } from 'react-router';
import { serviceKeyOfRoute, useServiceSwitches } from '../../frame/switches.ts';
import { cx } from '../../kit/cx.ts';
import { useAdvance } from '../../kit/useAdvance.ts';
import { useTrack } from '../../kit/useTrack.ts';
import type { Banner } from './home.ts';
import { HOME_PROMO_SLIDES, PromoSlide } from './PromoSlide.tsx';

const AFTER_TOUCH = 8_000;

/** A picture over plain http would be blocked on a secure page; our own uploads come from wherever the page does. */
const isUsable = ({ image }: Banner) =>
  typeof image === 'string' && (image.startsWith('https://') || image.startsWith(`${location.origin}/`));

/** The operator's banners, or our own slides while he has none. */
export function BannerCarousel({ server }: { server: unknown }) {
  // The answer is untyped, so anything but an array counts as no banners.
  const banners = Array.isArray(server) ? (server as Banner[]).filter(isUsable) : [];
  const switches = useServiceSwitches();
  // A slide whose route belongs to no service stays in; one with a service goes only when its
  // switch is explicitly false.
  const promos = HOME_PROMO_SLIDES.filter(({ to }) => {
    const service = serviceKeyOfRoute(to);
    return !service || switches[service] !== false;
  });
  const count = banners.length || promos.length;
  const { at, track, place, onScroll, goTo } = useTrack();
  // The remainder leads from the last slide to the first: with three slides, place 2 gives 3 % 3 =
  // 0. The last argument is false for a single slide, which has nowhere to go.
  const rest = useAdvance(() => goTo((place() + 1) % count), 4_500, count > 1);
  const touched = () => rest(AFTER_TOUCH);
  return (
    <section aria-roledescription="carousel" aria-label="Offers" className="relative min-w-0">
      <div
        ref={track}
        onScroll={onScroll}
        onTouchStart={touched}
        onPointerDown={touched}
        className="scroll-quiet flex aspect-[25/8] min-h-[6.6rem] w-full snap-x snap-mandatory overflow-x-auto rounded-card shadow-card *:size-full *:shrink-0 *:snap-start"
      >
        {banners.length
          ? banners.map((banner, place) => (
              <BannerSlide key={banner.id} banner={banner} first={place === 0} />
            ))
          : promos.map((slide) => <PromoSlide key={slide.to} {...slide} />)}
      </div>
      {count > 1 && <Dots count={count} at={at} />}
    </section>
  );
}

/**
 * Hidden from screen readers, as the dots only mirror the scroll position and cannot be pressed.
 */
const Dots = ({ count, at }: { count: number; at: number }) => (
  <span aria-hidden className="absolute inset-x-0 bottom-2 flex justify-center gap-1.5">
    {Array.from({ length: count }, (_, dot) => (
      <span
        key={dot}
        className={cx(
          'h-1.5 rounded-full bg-white shadow-[0_0_2px_rgb(0_0_0/0.5)] transition-all',
          dot === at ? 'w-4' : 'w-1.5 opacity-60',
        )}
      />
    ))}
  </span>
);

function BannerSlide({ banner: { title, link, image }, first }: { banner: Banner; first: boolean }) {
  const picture = (
    <img
      src={image}
      alt={title ?? 'Offer'}
      loading={first ? 'eager' : 'lazy'}
      className="size-full object-cover"
    />
  );
  // Without a link the picture still needs a wrapper, because the track's classes size and snap
  // its direct children.
  if (!link) return <span>{picture}</span>;
  // A full web address opens in a new tab; anything else is taken as a route within the app.
  return /^https?:/i.test(link) ? (
    <a href={link} target="_blank" rel="noopener noreferrer">
      {picture}
    </a>
  ) : (
    <Link to={link}>{picture}</Link>
  );
}
