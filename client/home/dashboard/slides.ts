/**
 * Defines what a slide of the services slider holds, and makes the gift slides from the service's
 * answer. Gift items arrive with `title` and `logo` and are renamed to the `name` and `image` that
 * the other slides use.
 */
export interface Slide {
  key: string;
  title: string;
  sub: string;
  count: number;
  items: { id: string | number; name: string; image: string }[];
  to?: string;
  gift?: true;
}

export type GiftSlides = Partial<
  Record<string, { count: number; items: { id: string; title: string; logo: string }[] }>
>;

/**
 * `category` is the key in the answer and in the link; it is taken out before the rest becomes the
 * slide.
 */
const GIFT_SLIDES = [
  { key: 'ott', title: 'OTT', sub: 'Streaming apps, instant code', category: 'OTT' },
  { key: 'games', title: 'Games', sub: 'Top-up and game gift cards', category: 'GAMING' },
] as const;

/**
 * A null answer or a missing category counts as 0, and slides with 0 are dropped, so null gives an
 * empty list.
 */
export const giftSlides = (answer: GiftSlides | null): Slide[] =>
  GIFT_SLIDES.map(({ category, ...slide }) => ({
    ...slide,
    count: answer?.[category]?.count ?? 0,
    items: (answer?.[category]?.items ?? []).map(({ id, title, logo }) => ({ id, name: title, image: logo })),
    to: `/user/giftcards?cat=${category}`,
    gift: true as const,
  })).filter(({ count }) => count > 0);

/**
 * The colours run from `--from` to `--till`. The `cards` entry must stay, as unknown keys fall
 * back to it.
 */
export const SLIDE_STYLES: Partial<Record<string, { tag: string; colors: readonly [string, string] }>> = {
  cards: { tag: 'Apply & earn', colors: ['#1e3a8a', '#1d4ed8'] },
  loans: { tag: 'Apply & earn', colors: ['#14532d', '#15803d'] },
  travel: { tag: 'Book & earn', colors: ['#0b4f6c', '#0e7490'] },
  ott: { tag: 'Gift cards', colors: ['#7f1d1d', '#be123c'] },
  games: { tag: 'Gift cards', colors: ['#4c1d95', '#6d28d9'] },
};
