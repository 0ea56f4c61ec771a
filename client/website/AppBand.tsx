/*
 * Draws the dark band that offers the Android app, with text and buttons on one side and a
 * decorative phone on the other. The android_app setting steers both buttons: when it is set, the
 * download link appears and the web link steps back to the plain look; when it is not, AndroidLink
 * draws nothing and the web link becomes the main button. The phone and its floating chips are
 * hidden from screen readers, so nothing a visitor must know may stand only there. The chips' late
 * values run from 1 to 4, and the first chip has none.
 */
import { Check, CodeXml, IdCard, Nfc, ReceiptText, Smartphone, Store, Tv, Users, Zap } from 'lucide-react';
import { Link } from 'react-router';
import { PRODUCT } from '../frame/product.ts';
import { clientSettings } from '../frame/settings.ts';
import { buttonLook } from '../kit/Button.tsx';
import { AndroidLink } from './AndroidLink.tsx';
import { FloatingChip, PhonePicture, PhoneTiles } from './landing/PhonePicture.tsx';

/**
 * The text of each point is also its React key, so no two points may read the same. They are shown
 * whether or not the download link is there.
 */
const POINTS = ['Safe, signed app', 'Free to install', 'Updates inside the app'];

/**
 * Tiles for the phone picture, handed over to PhoneTiles as they are. They carry no label and lead
 * nowhere, because the whole picture is decoration; changing one alters the drawing and not what
 * the app offers.
 */
const TILES = [
  { icon: Smartphone, color: '#0f766e' },
  { icon: Tv, color: '#4338ca' },
  { icon: Zap, color: '#b83b0a' },
  { icon: ReceiptText, color: '#be185d' },
  { icon: IdCard, color: '#1d4ed8' },
  { icon: Nfc, color: '#6d28d9' },
];

/** "Get the app", on the landing and about pages. */
export const AppBand = () => (
  <section className="lp-section">
    <div className="lp-deep lp-rv grid items-center gap-8 overflow-hidden rounded-sheet px-5 pt-8 text-white wide:px-10 wide:pt-12 side:grid-cols-[1.2fr_1fr] side:pt-0">
      <div>
        <p className="mb-2 font-semibold text-[#5eead4] text-dense">Get the app</p>
        <h2 className="lp-title text-balance font-semibold">
          Your whole counter in <span className="text-[#5eead4]">your pocket</span>
        </h2>
        <p className="mt-3 max-w-120 text-pretty text-lg text-white/90">
          Install the {PRODUCT} Android app to sign in with phone lock or fingerprint, get order alerts and
          print thermal receipts, or use the website with the same account.
        </p>
        {/* The buttons of the light theme on this dark band would not be seen. */}
        <div data-theme="dark" className="mt-6 grid gap-3 wide:flex wide:flex-wrap">
          <AndroidLink>Download Android app</AndroidLink>
          <Link
            to="/register"
            className={buttonLook({ kind: clientSettings().android_app ? 'plain' : 'main', size: 'large' })}
          >
            Use on the web
          </Link>
        </div>
        <ul className="mt-6 flex flex-wrap gap-x-5 gap-y-2 text-dense">
          {POINTS.map((point) => (
            <li key={point} className="flex items-center gap-1.5">
              <Check aria-hidden strokeWidth={3} className="size-4 text-[#5eead4]" />
              {point}
            </li>
          ))}
        </ul>
      </div>
      {/* On phones the notes stand under the tiles, beside the picture there is no room. */}
      <div aria-hidden className="relative mx-auto h-100 w-full max-w-90 side:mt-12 side:h-90">
        <PhonePicture>
          <PhoneTiles tiles={TILES} />
          <div className="h-30 side:hidden" />
        </PhonePicture>
        <FloatingChip className="top-72 left-0 side:top-32 side:-left-16">
          <Check strokeWidth={3} className="size-4 text-ok" /> Recharge done
        </FloatingChip>
        <FloatingChip className="top-8 -right-2 side:-right-6" late={1}>
          <b className="figures font-semibold text-ok">+ ₹48.50</b>
        </FloatingChip>
        <FloatingChip className="top-74 right-0 side:top-50 side:-right-6" late={2}>
          <CodeXml className="size-4 text-brand" /> API ready
        </FloatingChip>
        <FloatingChip className="top-86 left-5 side:top-6 side:-left-8" late={3}>
          <Store className="size-4 text-brand" /> Your shop
        </FloatingChip>
        <FloatingChip className="top-87 right-3 side:top-64 side:right-auto side:-left-8" late={4}>
          <Users className="size-4 text-brand" /> My team
        </FloatingChip>
      </div>
    </div>
  </section>
);
