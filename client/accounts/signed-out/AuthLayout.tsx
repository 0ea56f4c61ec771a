/*
 * Frames the signed-out screens: a bar while offline, a dark brand panel at the side and the card
 * that holds the screen's own content. AuthLayout takes the page's name from the current route and
 * hands `admin` on to the panel, which chooses its wording by it. Below the `split` breakpoint the
 * panel is hidden, so the logo inside the card has to say whose site this is.
 */
import { Headset, ShieldCheck, WifiOff, Zap } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { usePageName, useSiteName } from '../../frame/brand.ts';
import { useOnlineStatus } from '../../frame/online.ts';
import { PRODUCT } from '../../frame/product.ts';
import { cx } from '../../kit/cx.ts';
import { BrandPlate } from '../../shell/BrandPlate.tsx';
import { AuthBackdrop } from './AuthBackdrop.tsx';
import { AuthLogo } from './AuthLogo.tsx';
import './signed-out.css';

interface Props {
  /**
   * Changes only the words in the brand panel; it checks no rights.
   */
  admin?: boolean | undefined;
  /** For long forms. */
  wide?: boolean;
  children: ReactNode;
}

/**
 * Looked up by the exact pathname. For a route that is not listed usePageName gets undefined, so a
 * new signed-out screen needs its line here.
 */
const NAMES: Record<string, string> = {
  '/login': 'Sign in',
  '/admin-login': 'Admin sign in',
  '/register': 'Create account',
  '/forgot': 'Forgot password',
  '/activate': 'Activate account',
};

/** The frame of every screen for people who are not signed in. */
export function AuthLayout({ admin, wide, children }: Props) {
  // Drives the bar only. The form below stays usable while offline, and its own calls report their
  // failures.
  const online = useOnlineStatus();
  usePageName(NAMES[useLocation().pathname]);
  return (
    <div className="au-deep flex min-h-dvh flex-col split:bg-page">
      {!online && (
        <p
          role="status"
          className="flex items-center justify-center gap-2 bg-wait-tint p-2.5 font-medium text-dense text-wait"
        >
          <WifiOff aria-hidden className="size-4.5" />
          You are offline. Reconnect to continue.
        </p>
      )}
      <div className="flex flex-1">
        <BrandPanel admin={admin} />
        <main className="relative grid min-w-0 flex-1 justify-items-center p-3 text-ink wide:items-center wide:p-8 split:bg-page">
          <AuthBackdrop />
          <div
            className={cx(
              'relative w-full rounded-sheet bg-card px-5 pt-4 pb-5 shadow-lift wide:px-8 wide:pb-7',
              wide ? 'max-w-140' : 'max-w-110',
            )}
          >
            <AuthLogo />
            {children}
          </div>
        </main>
      </div>
    </div>
  );
}

/**
 * The text serves as the React key, so each must differ. Both wordings of the panel show this same
 * list.
 */
const POINTS = [
  [ShieldCheck, 'OTP-verified login and transaction PIN protection'],
  [Zap, 'Instant recharge, bill payment and refunds'],
  [Headset, 'Help whenever you need it, 24/7'],
] as const;

/**
 * A component and not a constant, because useSiteName is a hook and the year should be read when
 * it renders.
 */
const Rights = () => (
  <p className="text-dense text-white/75">
    © {new Date().getFullYear()} {useSiteName()}. All rights reserved.
  </p>
);

/**
 * The heading is put together from two halves, both chosen by `admin`: "Secure control centre" or
 * "Run your business on one wallet". The blank at the end of the first half must stay, since JSX
 * drops the line break before the span and the words would run together.
 */
const BrandPanel = ({ admin }: { admin?: boolean | undefined }) => (
  <aside className="au-deep hidden w-[42%] max-w-150 flex-col justify-between p-10 split:flex">
    {/* The panel is dark in both themes. */}
    <Link to="/" aria-label={PRODUCT} data-theme="dark" className="w-fit rounded-small">
      <BrandPlate height={40} />
    </Link>
    <div>
      <h2 className="text-balance font-semibold text-4xl">
        {admin ? 'Secure ' : 'Run your business on '}
        <span className="text-[#5eead4]">{admin ? 'control centre' : 'one wallet'}</span>
      </h2>
      <p className="mt-4 max-w-100 text-lg text-white/85">
        {admin
          ? 'Manage users, approvals, transactions and settings from one protected place.'
          : 'Mobile and DTH recharge, bill payments, PAN services and instant commission on every sale.'}
      </p>
      <ul className="mt-8 grid gap-4">
        {POINTS.map(([Icon, text]) => (
          <li key={text} className="flex items-center gap-3">
            <span className="grid size-10 shrink-0 place-items-center rounded-field bg-white/12">
              <Icon aria-hidden className="size-5" />
            </span>
            {text}
          </li>
        ))}
      </ul>
    </div>
    <Rights />
  </aside>
);
