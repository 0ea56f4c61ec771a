/*
 * Opens the landing page with the main claim, the sign-up, login and app links, and a drawn phone
 * beside them. Hero holds the text and places HeroPicture, which fills the phone frame with tiles
 * and sample activity and hangs two floating notes on it. Nothing here keeps state: the changing
 * word in the title lives in HeroWord, and other movement is left to the styles.
 */
import {
  BadgePercent,
  Check,
  Headset,
  IdCard,
  Nfc,
  ReceiptText,
  ShieldCheck,
  Smartphone,
  Trophy,
  Tv,
  Wallet,
} from 'lucide-react';
import { Link } from 'react-router';
import { PRODUCT } from '../../frame/product.ts';
import { buttonLook } from '../../kit/Button.tsx';
import { AndroidLink } from '../AndroidLink.tsx';
import { ACTIVITY } from '../page-content.ts';
import { HeroWord } from './HeroWord.tsx';
import { FloatingChip, PhonePicture, PhoneTiles } from './PhonePicture.tsx';

/**
 * `as const` keeps each entry an [icon, text] pair. Without it both places would have the mixed
 * type of component or string, and Icon could not be used as a JSX element.
 */
const TRUST = [
  [ShieldCheck, 'OTP secured login'],
  [Headset, '24/7 support'],
  [Wallet, 'Instant wallet'],
] as const;

/**
 * HeroWord keeps its timer and index to itself, so a change of word re-renders that one span and
 * not the whole section. HeroPicture is declared further down, which works because it is looked up
 * when Hero renders, after the module has been evaluated.
 */
export const Hero = () => (
  <section className="lp-hero relative grid grid-cols-1 items-center gap-10 pt-6 side:grid-cols-[1.15fr_1fr] side:gap-4 side:pt-10 side:pb-6">
    <div className="relative">
      <p className="inline-flex items-center gap-2 rounded-full bg-brand-tint px-3.5 py-1.5 font-semibold text-brand text-sm">
        <span className="size-1.5 rounded-full bg-brand" />
        New: UPI ATM, PAN 2.0 and more
      </p>
      <h1 className="lp-hero-title mt-4 font-semibold">
        Your shop's
        <br />
        <HeroWord />
        <br />
        counter, <span className="whitespace-nowrap text-brand">in one wallet.</span>
      </h1>
      <p className="mt-4 max-w-120 text-pretty text-lg text-soft wide:text-xl">
        {PRODUCT} is the all-in-one partner for retailers: recharge, bills, PAN, UPI cash withdrawal, and a
        wallet that pays you commission on every sale.
      </p>
      <div className="mt-6 grid gap-3 wide:flex wide:flex-wrap">
        <Link to="/register" className={buttonLook({ size: 'large' })}>
          Create free account
        </Link>
        <Link to="/login" className={buttonLook({ kind: 'plain', size: 'large' })}>
          Login
        </Link>
        <AndroidLink kind="quiet">Download Android app (APK)</AndroidLink>
      </div>
      <ul className="mt-6 flex flex-wrap gap-x-5 gap-y-2 text-dense text-soft">
        {TRUST.map(([Icon, text]) => (
          <li key={text} className="flex items-center gap-1.5">
            <Icon aria-hidden className="size-4.5 text-brand" />
            {text}
          </li>
        ))}
      </ul>
    </div>
    <HeroPicture />
  </section>
);

/**
 * Six tiles fill two full rows of the three columns in PhoneTiles; a seventh would start a third
 * row and make the phone higher.
 */
const TILES = [
  { title: 'Mobile', icon: Smartphone, color: '#0f766e' },
  { title: 'DTH', icon: Tv, color: '#4338ca' },
  { title: 'Bills', icon: ReceiptText, color: '#be185d' },
  { title: 'PAN', icon: IdCard, color: '#1d4ed8' },
  { title: 'UPI ATM', icon: Nfc, color: '#6d28d9' },
  { title: 'Refer', icon: Trophy, color: '#a64b06' },
];

/**
 * The whole picture is aria-hidden, so its sample amounts are not read out as if they were real.
 * The ACTIVITY lines are all rendered and lie on the same spot through absolute inset-0; no code
 * here picks one, so showing them in turn is up to the lp-feed styles. The chips are placed
 * against this relative box, and late={2} puts the second one out of step with the first.
 */
const HeroPicture = () => (
  <div aria-hidden className="lp-stage relative mx-auto w-full max-w-110 py-6">
    <PhonePicture>
      <PhoneTiles tiles={TILES} />
      <div className="lp-feed relative mt-3 h-13 rounded-card bg-card shadow-card">
        {ACTIVITY.map(([what, state, color]) => (
          <span
            key={what}
            className="absolute inset-0 flex items-center justify-between px-3.5 font-medium text-sm"
          >
            {what}
            <b className={`figures font-semibold ${color}`}>{state}</b>
          </span>
        ))}
      </div>
    </PhonePicture>
    <FloatingChip className="-top-1 right-0 side:top-16 side:-right-8">
      <span className="grid size-8 place-items-center rounded-full bg-brand-tint text-brand">
        <BadgePercent className="size-4.5" />
      </span>
      <span>
        <span className="block text-faint text-xs">Today's margin</span>
        <b className="figures font-semibold text-lg">₹ 1,284</b>
      </span>
    </FloatingChip>
    <FloatingChip className="-bottom-3 left-0 side:bottom-20 side:-left-4 min-[1100px]:-left-10" late={2}>
      <span className="grid size-8 place-items-center rounded-full bg-ok-tint text-ok">
        <Check strokeWidth={3} className="size-4" />
      </span>
      <span>
        <span className="block text-faint text-xs">Recharge ₹299</span>
        <b className="font-semibold text-ok">Success</b>
      </span>
    </FloatingChip>
  </div>
);
