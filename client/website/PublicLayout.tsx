/*
 * Puts a sticky header, a footer and an optional drawer around whichever page the router renders
 * in the Outlet. The path decides whether the landing page is open, the session decides between
 * the Dashboard button and Login with Register, and the scroll position decides the header's look
 * and the Back to top button. Header, footer and drawer share one goTo, so a jump to a section
 * works the same from all three.
 */
import { ArrowUp, Menu } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Link, NavLink, Outlet, useLocation, useNavigate } from 'react-router';
import { scrollBehavior } from '../frame/motion.ts';
import { useAuth } from '../frame/session.tsx';
import { buttonLook } from '../kit/Button.tsx';
import { cx } from '../kit/cx.ts';
import { IconButton } from '../kit/IconButton.tsx';
import { overlay } from '../kit/page.tsx';
import { HomeLogoLink } from '../shell/BrandPlate.tsx';
import { PublicFooter } from './PublicFooter.tsx';
import { scrollToSection } from './scrollToSection.ts';
import { SECTIONS, type SectionId } from './site-content.ts';
import { useScrolled } from './useScrolled.ts';
import './public.css';

/**
 * The dynamic import lets the bundler keep the drawer in a chunk of its own. It is rendered only
 * while `drawer` is true, so closing it unmounts it.
 */
const PublicDrawer = overlay(() => import('./PublicDrawer.tsx'));

/**
 * NavLink sets aria-current="page" on the active route, which brings the brand colour. The section
 * anchors use the same classes but never get that attribute, so they keep the soft colour.
 */
const link =
  'rounded-small px-3 py-2 font-medium text-dense text-soft hover:text-ink aria-[current=page]:text-brand';

/**
 * Asks for the scroll behaviour at each click instead of once at load.
 */
const toTop = () => window.scrollTo({ top: 0, behavior: scrollBehavior() });

/** The frame of the pages that everybody may read. */
export default function PublicLayout() {
  const { user } = useAuth();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  // Set back to false by the drawer's own onClose, by the menu button, by goTo and by the effect
  // below whenever the path changes.
  const [drawer, setDrawer] = useState(false);
  const { solid, far } = useScrolled();
  // The pathname holds no hash, so the landing page counts as open whichever of its sections the
  // address points to.
  const onLanding = pathname === '/';

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page closes it
  useEffect(() => setDrawer(false), [pathname]);

  function goTo(section: SectionId) {
    // Needed besides the effect: on the landing page a jump to a section leaves the pathname as it
    // is, so the effect would not run and the drawer would stay over the section.
    setDrawer(false);
    scrollToSection(section, onLanding, navigate);
  }

  return (
    <div className="bg-page">
      <header
        className={cx(
          'sticky top-0 z-bar border-b transition-colors [.app-mode_&]:hidden',
          solid ? 'border-line bg-card' : 'border-transparent bg-page',
        )}
      >
        <div className="mx-auto flex h-16 max-w-[1120px] items-center gap-2 px-4 side:px-8">
          <HomeLogoLink />
          <nav aria-label="Main" className="mx-auto hidden side:flex">
            <NavLink to="/" end className={link}>
              Home
            </NavLink>
            {SECTIONS.map(({ id, label }) => (
              <a
                key={id}
                href={`#/#${id}`}
                onClick={(event) => {
                  // Stops the browser from following the href itself, so that goTo alone decides
                  // how the section is reached.
                  event.preventDefault();
                  goTo(id);
                }}
                className={link}
              >
                {label}
              </a>
            ))}
            <NavLink to="/api-docs" className={link}>
              API
            </NavLink>
          </nav>
          <div className="ml-auto flex items-center gap-1 side:ml-0">
            {user ? (
              <Link to="/user" className={buttonLook()}>
                Dashboard
              </Link>
            ) : (
              <>
                <Link to="/login" className={buttonLook({ kind: 'quiet' })}>
                  Login
                </Link>
                <Link to="/register" className={buttonLook()}>
                  Register
                </Link>
              </>
            )}
            <IconButton
              icon={Menu}
              label={drawer ? 'Close menu' : 'Open menu'}
              aria-expanded={drawer}
              onClick={() => setDrawer(!drawer)}
              className="side:hidden"
            />
          </div>
        </div>
      </header>
      {/* As high as the screen from the start: the footer would come into view before each page, and jump away. */}
      <main className="mx-auto min-h-dvh w-full max-w-[1120px] px-4 pt-2 pb-14 side:px-8">
        <Outlet />
      </main>
      <PublicFooter goTo={goTo} />
      {far && (
        <IconButton
          icon={ArrowUp}
          label="Back to top"
          onClick={toTop}
          className="fixed right-4 bottom-[calc(16px+env(safe-area-inset-bottom))] z-bar animate-rise bg-card shadow-lift"
        />
      )}
      {drawer && <PublicDrawer signedIn={user !== null} onClose={() => setDrawer(false)} goTo={goTo} />}
    </div>
  );
}
