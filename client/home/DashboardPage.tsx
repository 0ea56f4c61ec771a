/*
 * Puts the home screen together from one main answer and three optional ones for the cash machine
 * rates, gift brands and bill categories. The optional requests end in null when they fail, so
 * only the main one can replace the screen with an error. Menu entries visible to this member
 * decide which tiles and cards appear. The wallet, the notices and the first block of services are
 * drawn at once, and the rest follows in a deferred render.
 */
import { ArrowRight, TriangleAlert } from 'lucide-react';
import { useDeferredValue, useState } from 'react';
import { Link } from 'react-router';
import type { AtmRate } from '../../contract/banking.ts';
import { callApi } from '../frame/api.ts';
import { useBrand } from '../frame/brand.ts';
import { useAuth } from '../frame/session.tsx';
import { useServiceSwitches } from '../frame/switches.ts';
import { cx } from '../kit/cx.ts';
import { ErrorState } from '../kit/ErrorState.tsx';
import { overlay } from '../kit/page.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { setBillCatalogueOn, visibleMenuEntries } from '../menu.ts';
import { NoticeTicker } from '../shell/NoticeTicker.tsx';
import { useNotice } from '../shell/notice.ts';
import { useShopServices } from '../shell/shop.ts';
import { ActivationBanner } from './dashboard/ActivationBanner.tsx';
import { BannerCarousel } from './dashboard/BannerCarousel.tsx';
import { HOME_BLOCKS, NEW_PAN, OTHER_PAN, tilesOf } from './dashboard/blocks.ts';
import type { GiftBrand } from './dashboard/GiftVouchers.tsx';
import { Glance } from './dashboard/Glance.tsx';
import { ServiceBlock } from './dashboard/HomeBlock.tsx';
import { hasNotice } from './dashboard/home.ts';
import { InsuranceCard } from './dashboard/InsuranceCard.tsx';
import { PanBlock } from './dashboard/PanBlock.tsx';
import { UpiAtmCard } from './dashboard/UpiAtmCard.tsx';
import { useHome } from './dashboard/useHome.ts';
import { useRemembered } from './dashboard/useRemembered.ts';
import { useRestOffScreen } from './dashboard/useRestOffScreen.ts';
import { WalletCard } from './dashboard/WalletCard.tsx';
import './dashboard/dashboard.css';

const Offers = overlay(() => import('./dashboard/Offers.tsx'));

/** Another service's part of the screen: without an answer it stays away. */
const optional = <T,>(on: boolean, module: string, action: string) =>
  on ? callApi<T>(module, action, { _quiet: true }).catch(() => null) : Promise.resolve(null);

/** The first screen after sign-in: the wallet, today's figures and every service one tap away. */
export default function Dashboard() {
  const { user } = useAuth();
  // The name is split off because it serves for loading and for storage keys, while the remaining
  // fields go to the menu. Without a user these are an empty name and an empty object.
  const { username = '', ...viewer } = user ?? {};
  const { home, error, loading, reload } = useHome(username);
  const switches = useServiceSwitches();
  const notice = useNotice();
  // A notice that came late would push the tiles from under the finger, so its place is kept until it is known.
  const { noted = true } = useBrand();
  // useState reads its argument on the first render only, so a later answer can neither open nor
  // close the gap. If home is there already, its own notice decides; otherwise the brand's flag
  // does, and that counts as true while unset.
  const [noticePlace] = useState(home ? hasNotice(home) : noted);
  const shop = useShopServices();

  // The two switches lean opposite ways while their value is unknown: gift cards need an explicit
  // true, bills stay on until an explicit false.
  const giftsOn = switches.giftcards === true;
  const billsOn = switches.bills !== false;
  const atm = useLoad(() => optional<{ rates?: AtmRate[] }>(true, 'upiatm', 'status'), [], 'dashboard_atm');
  // The loader closes over giftsOn, so the flag stands in the dependency list too. While it is
  // false, optional() resolves to null without sending a request.
  const gifts = useLoad(
    () => optional<GiftBrand[]>(giftsOn, 'gift', 'featured'),
    [giftsOn],
    `dashboard_gift_${username}`,
  );
  const catalogue = useLoad(
    () => optional<unknown[]>(billsOn, 'mkbill', 'categories'),
    [billsOn],
    `dashboard_mk_${username}`,
  );
  // The second argument has three outcomes: null or undefined without an answer, false for an
  // empty list, true for a filled one. A failed request therefore does not look like an empty
  // catalogue.
  const allBills = useRemembered(`kv_allbills_${username}`, catalogue.data && catalogue.data.length > 0);
  // This runs during the render and before visibleMenuEntries is called below. In an effect it
  // would come only after this render's tiles had been chosen.
  setBillCatalogueOn(allBills === true);
  useRestOffScreen(home !== null);
  // At a start the figures do not wait until everything below them is drawn.
  const below = useDeferredValue(true, !loading);

  // The early return has to stay below the last hook, since React needs the same hooks in the same
  // order on every render. Once home is there, a later error leaves the screen standing.
  if (!home && error) return <ErrorState msg={error} onRetry={reload} />;

  const visible = visibleMenuEntries(viewer, home?.services);
  const isVisible = (route: string) => visible.some(({ to }) => to === route);
  // The first block is taken out because it is drawn above the deferred part; the others go into
  // the two-column grid further down. A block whose routes are all hidden has no tiles and draws
  // nothing.
  const [first, ...others] = HOME_BLOCKS.map((block) => (
    <ServiceBlock key={block.title} block={block} tiles={tilesOf(block.routes, visible)} />
  ));
  // Vouchers need both the switch and a visible menu entry. The list is empty otherwise, and then
  // Offers appears only if the shop is on.
  const brands = giftsOn && isVisible('/user/giftcards') ? (gifts.data ?? []) : [];
  // Known from the sign-in before the first answer, so that nothing below it moves.
  const kyc = home?.user?.kyc_status ?? user?.kyc_status ?? '';
  return (
    <div className="@container grid grid-cols-1 gap-3 wide:gap-4">
      <div className="grid grid-cols-1 gap-2 wide:gap-3 @3xl:grid-cols-[5fr_6fr] @3xl:gap-4">
        <WalletCard home={home} />
        <div className="grid min-w-0 grid-cols-1 content-between gap-2 wide:gap-3">
          <ActivationBanner />
          {notice.note ? (
            <NoticeTicker text={notice.note} onOpen={notice.open} />
          ) : (
            noticePlace && (
              <div
                className={cx('h-9 rounded-field wide:h-11', (!home || hasNotice(home)) && 'bg-brand-tint')}
              />
            )
          )}
          <BannerCarousel server={home?.app?.banners} />
        </div>
      </div>
      {!['Completed', 'Submitted'].includes(kyc) && <KycReminder />}
      {first}
      {/* Which services are off is not known before the first answer of all. */}
      {below && (home || !loading) && (
        <>
          <PanBlock fresh={tilesOf(NEW_PAN, visible)} others={tilesOf(OTHER_PAN, visible)} />
          <div className="grid grid-cols-1 gap-4 empty:hidden @2xl:grid-cols-2 @2xl:*:only:col-span-2">
            {isVisible('/user/upi-atm') && <UpiAtmCard rates={atm.data?.rates ?? []} />}
            {isVisible('/user/insurance') && <InsuranceCard />}
          </div>
          {(shop.on || brands.length > 0) && <Offers brands={brands} shop={shop} />}
          <div className="grid grid-cols-1 gap-4 @3xl:grid-cols-2 @3xl:*:odd:last:col-span-2">{others}</div>
          <Glance home={home} />
        </>
      )}
    </div>
  );
}

/**
 * Shown for any status but "Completed" and "Submitted", so also for the empty one when neither
 * answer names a status.
 */
const KycReminder = () => (
  <Link
    to="/user/kyc"
    className="flex items-center gap-3 rounded-card bg-wait-tint p-4 text-wait transition hover:brightness-98"
  >
    <TriangleAlert aria-hidden className="size-6 shrink-0" />
    <span className="min-w-0 flex-1">
      <b className="block font-semibold">Complete your KYC</b>
      <span className="block text-sm">Verify now to unlock every service</span>
    </span>
    <ArrowRight aria-hidden className="size-5 shrink-0" />
  </Link>
);
