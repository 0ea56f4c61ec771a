import { Link } from 'react-router';
import { useBrand, useSiteName } from '../frame/brand.ts';
import { PRODUCT } from '../frame/product.ts';

/** The site's logo: a partner's own on his site, or his name in letters, else ours. */
export function BrandPlate({ height = 34 }: { height?: number }) {
  const { wl, logo } = useBrand();
  const name = useSiteName();
  const own = wl && logo;
  if (wl && !logo)
    return (
      <b
        className="block max-w-36 truncate wide:max-w-60 font-semibold text-brand"
        style={{ height, lineHeight: `${height}px`, fontSize: Math.max(14, height * 0.55) }}
      >
        {name}
      </b>
    );
  return (
    <img
      src={own || '/brand/kavro-logo.png'}
      alt={name}
      // Our own logo keeps its place while it loads.
      {...(!own && { width: 404, height: 136 })}
      style={{ height }}
      // A partner drew his logo for white paper; ours turns with the theme.
      className={`w-auto max-w-full object-contain ${own ? 'dark:rounded-small dark:bg-white dark:px-1.5' : 'dark:hue-rotate-180 dark:invert'}`}
    />
  );
}

export const HomeLogoLink = () => (
  <Link to="/" aria-label={PRODUCT} className="inline-flex rounded-small">
    <BrandPlate />
  </Link>
);
