/*
 * Holds the fixed promotions of the home screen and draws one of them as a slide that is a link as
 * a whole. The two colours of a record become the CSS variables `--from` and `--till` on the link,
 * and the arrow in the white disc takes `--from` again. The list and the component share one type,
 * so an entry can be spread straight into PromoSlide.
 */
import { ArrowRight, IdCard, type LucideIcon, QrCode, Smartphone, Trophy } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Link } from 'react-router';

interface Props {
  to: string;
  title: string;
  note: string;
  /**
   * The component itself, not a drawn element: the slide sets its size, stroke and tilt.
   */
  icon: LucideIcon;
  /** From the deep end of the gradient to the bright one. */
  colors: readonly [string, string];
}

/**
 * A route may carry a query, as '/user/wallet?tab=add' does; it goes to the router as it stands.
 */
export const HOME_PROMO_SLIDES: readonly Props[] = [
  {
    to: '/user/recharge',
    title: 'Earn on every recharge',
    note: 'Best margins on Mobile, DTH & bill payments',
    icon: Smartphone,
    colors: ['#0b4f6c', '#0e7490'],
  },
  {
    to: '/user/nsdl-pan',
    title: 'PAN card in minutes',
    note: 'Paperless Aadhaar e-KYC or scan based form',
    icon: IdCard,
    colors: ['#312e81', '#4f46e5'],
  },
  {
    to: '/user/wallet?tab=add',
    title: 'Add money instantly',
    note: 'UPI QR, cards & net banking - safe and fast',
    icon: QrCode,
    colors: ['#14532d', '#15803d'],
  },
  {
    to: '/user/refer',
    title: 'Refer & earn',
    note: 'Invite friends with a link of your own',
    icon: Trophy,
    colors: ['#7c2d12', '#c2410c'],
  },
];

/**
 * `icon` is renamed to Icon because JSX takes a lower-case name for an HTML tag. The colours are
 * split by position: ['#0b4f6c', '#0e7490'] gives `from` the first and `till` the second.
 */
export const PromoSlide = ({ to, title, note, icon: Icon, colors: [from, till] }: Props) => (
  <Link
    to={to}
    style={{ '--from': from, '--till': till } as CSSProperties}
    className="home-promo group relative flex items-center overflow-hidden px-4 pb-3 text-white -outline-offset-4 outline-white wide:px-6"
  >
    <span className="relative z-1 min-w-0 max-w-[74%]">
      <b className="block text-balance font-semibold text-lg wide:text-2xl">{title}</b>
      <span className="mt-0.5 block text-balance text-white/90 text-xs wide:text-dense">{note}</span>
    </span>
    <span
      aria-hidden
      className="absolute top-1/2 right-4 z-1 grid size-8 -translate-y-1/2 place-items-center rounded-full bg-white text-[var(--from)] transition group-hover:translate-x-1 wide:right-6 wide:size-10"
    >
      <ArrowRight className="size-4.5" />
    </span>
    <Icon
      aria-hidden
      strokeWidth={1.1}
      className="absolute -right-1 -bottom-5 size-28 -rotate-12 text-white/25 wide:right-14 wide:size-44"
    />
  </Link>
);
