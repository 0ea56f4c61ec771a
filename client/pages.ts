/*
 * Ties addresses to functions that import their page, in tables for visitors, signing in and
 * members. The tables are grouped into areas, some with a frame around their pages, and `filesAt`
 * searches these areas to turn an address into the loaders it needs. It hands back the functions
 * uncalled, so a lookup alone fetches nothing; the caller decides when to run them.
 */
import type { Load } from './frame/modules.ts';
import { memberFrame } from './shell/memberFrame.ts';

// Every page of the app but the office's by its address. Its file is fetched when somebody goes there.

const signIn = () => import('./accounts/SignInPage.tsx');
/**
 * One function stands under three addresses, so terms, privacy and refund share a single module.
 */
const legal = () => import('./website/LegalPage.tsx');
/**
 * Listed for visitors and for members alike: the page is the same, but `filesAt` pairs it with the
 * frame of whichever area holds the address.
 */
const apiDocs = () => import('./partners/ApiDocsPage.tsx');
const giftCards = () => import('./gifts/GiftCardsPage.tsx');

export const publicFrame = () => import('./website/PublicLayout.tsx');

export const publicPages = {
  '/': () => import('./website/LandingPage.tsx'),
  '/about': () => import('./website/AboutPage.tsx'),
  '/contact': () => import('./website/ContactPage.tsx'),
  '/api-docs': apiDocs,
  '/terms': legal,
  '/privacy': legal,
  '/refund': legal,
};

export const signedOutPages = {
  '/login': signIn,
  '/admin-login': signIn,
  '/register': () => import('./accounts/RegisterPage.tsx'),
  '/forgot': () => import('./accounts/ForgotPasswordPage.tsx'),
  '/activate': () => import('./accounts/ActivateAccountPage.tsx'),
};

/**
 * The keys are route patterns: `:id` stands for one segment of the address.
 */
export const memberPages: Record<string, Load> = {
  '/user': () => import('./home/DashboardPage.tsx'),
  '/user/recharge': () => import('./recharge/RechargePage.tsx'),
  '/user/bills': () => import('./bills/BillsPage.tsx'),
  '/user/shop': () => import('./shop/ShopPage.tsx'),
  '/user/mk-bills': () => import('./bills/MkBillsPage.tsx'),
  '/user/wallet': () => import('./wallet/WalletPage.tsx'),
  '/user/reports': () => import('./team/ReportsPage.tsx'),
  '/user/team': () => import('./team/TeamPage.tsx'),
  '/user/support': () => import('./documents/SupportPage.tsx'),
  '/user/notifications': () => import('./inbox/NotificationsPage.tsx'),
  '/user/profile': () => import('./accounts/ProfilePage.tsx'),
  '/user/company': () => import('./documents/CompanyPage.tsx'),
  '/user/more': () => import('./home/MorePage.tsx'),
  '/user/kyc': () => import('./accounts/KycPage.tsx'),
  '/user/uti-pan': () => import('./uti/UtiPanPage.tsx'),
  '/user/pan-apply': () => import('./pan/PanApplyPage.tsx'),
  '/user/nsdl-pan': () => import('./pan/NsdlPanPage.tsx'),
  '/user/bank-account': () => import('./banking/BankAccountPage.tsx'),
  '/user/find-pan': () => import('./pan/FindPanPage.tsx'),
  '/user/epan': () => import('./pan/EPanPage.tsx'),
  '/user/tokens': () => import('./uti/TokensPage.tsx'),
  '/user/upi-qr': () => import('./wallet/UpiQrPage.tsx'),
  '/user/insurance': () => import('./uti/InsurancePage.tsx'),
  '/user/giftcards': giftCards,
  '/user/giftcards/:id': giftCards,
  '/user/upi-atm': () => import('./banking/UpiAtmPage.tsx'),
  '/user/uti-agent': () => import('./uti/UtiAgentPage.tsx'),
  '/user/refer': () => import('./team/ReferPage.tsx'),
  '/user/plan': () => import('./team/PlanPage.tsx'),
  '/user/downloads': () => import('./documents/DownloadsPage.tsx'),
  '/user/api-access': () => import('./partners/ApiAccessPage.tsx'),
  '/user/certificate': () => import('./documents/CertificatePage.tsx'),
  '/user/invoice/:id': () => import('./documents/InvoicePage.tsx'),
  '/user/api-docs': apiDocs,
};

/** What members open most, and so what should open without waiting. On a slow line the first comes seconds earlier. */
export const AHEAD = [
  '/user/recharge',
  '/user/wallet',
  '/user/reports',
  '/user/bills',
  '/user/profile',
  '/user/team',
  '/user/support',
  '/user/uti-pan',
  '/user/upi-atm',
  '/user/tokens',
  '/user/nsdl-pan',
];

export const office = () => import('./AdminRoutes.tsx');

// biome-ignore lint/suspicious/noExplicitAny: to be fetched, a page needs none of its properties
type AnyLoad = Load<any>;

/**
 * Searched from the top, so an address listed in two areas would get the frame of the first. The
 * area without a frame yields its page alone.
 */
const AREAS: { frame?: AnyLoad; pages: Record<string, AnyLoad> }[] = [
  { frame: publicFrame, pages: publicPages },
  { pages: signedOutPages },
  { frame: memberFrame, pages: memberPages },
];

/** The files that an address needs: the frame of its area and the page in it. */
export function filesAt(path: string): AnyLoad[] {
  // The slash or end after `/admin` matters: `/admin` and `/admin/users` stop here, while
  // `/admin-login` goes on to the signed-out pages.
  if (/^\/admin(\/|$)/.test(path)) return [office];
  // The path is compared literally with the keys: `/user/invoice/:id` is found as written,
  // `/user/invoice/7` is not. `Object.hasOwn` keeps inherited property names from counting as
  // pages.
  const area = AREAS.find(({ pages }) => Object.hasOwn(pages, path));
  // `/user/wallet` gives the member frame and then its page, `/login` only its page, and an
  // unlisted address an empty list. The `!` holds because the area was chosen for having this very
  // key.
  return area ? [...(area.frame ? [area.frame] : []), area.pages[path]!] : [];
}
