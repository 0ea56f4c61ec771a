import { matchPath, Navigate, type RouteObject, useRoutes } from 'react-router';
import { isInstalledApp } from './frame/native.ts';
import { type Page, page } from './frame/page.tsx';
import { ServiceGuard } from './frame/ServiceGuard.tsx';
import { clientSettings } from './frame/settings.ts';
import { serviceKeyOfRoute } from './frame/switches.ts';
import { UserShell } from './shell/UserShell.tsx';

// Every address of the app and the page behind it.

const PublicLayout = page(() => import('./website/PublicLayout.tsx'));
const LandingPage = page(() => import('./website/LandingPage.tsx'));
const AboutPage = page(() => import('./website/AboutPage.tsx'));
const ContactPage = page(() => import('./website/ContactPage.tsx'));
const LegalPage = page(() => import('./website/LegalPage.tsx'));
const ApiDocs = page(() => import('./partners/ApiDocsPage.tsx'));
const SignInScreen = page(() => import('./accounts/SignInPage.tsx'));
const RegisterScreen = page(() => import('./accounts/RegisterPage.tsx'));
const ForgotPasswordScreen = page(() => import('./accounts/ForgotPasswordPage.tsx'));
const ActivateAccountScreen = page(() => import('./accounts/ActivateAccountPage.tsx'));
const GiftCards = page(() => import('./gifts/GiftCardsPage.tsx'));
const KitPage = page(() => import('./kit/KitPage.tsx'));
const AdminLayout = page(() => import('./shell/AdminLayout.tsx'));

const memberPages: Record<string, Page> = {
  '/user': page(() => import('./accounts/DashboardPage.tsx')),
  '/user/recharge': page(() => import('./recharge/RechargePage.tsx')),
  '/user/bills': page(() => import('./bills/BillsPage.tsx')),
  '/user/shop': page(() => import('./shop/ShopPage.tsx')),
  '/user/mk-bills': page(() => import('./bills/MkBillsPage.tsx')),
  '/user/wallet': page(() => import('./wallet/WalletPage.tsx')),
  '/user/reports': page(() => import('./team/ReportsPage.tsx')),
  '/user/team': page(() => import('./team/TeamPage.tsx')),
  '/user/support': page(() => import('./accounts/SupportPage.tsx')),
  '/user/notifications': page(() => import('./messaging/NotificationsPage.tsx')),
  '/user/profile': page(() => import('./accounts/ProfilePage.tsx')),
  '/user/company': page(() => import('./accounts/CompanyPage.tsx')),
  '/user/more': page(() => import('./accounts/MorePage.tsx')),
  '/user/kyc': page(() => import('./accounts/KycPage.tsx')),
  '/user/uti-pan': page(() => import('./uti/UtiPanPage.tsx')),
  '/user/pan-apply': page(() => import('./pan/PanApplyPage.tsx')),
  '/user/nsdl-pan': page(() => import('./pan/NsdlPanPage.tsx')),
  '/user/bank-account': page(() => import('./banking/BankAccountPage.tsx')),
  '/user/find-pan': page(() => import('./pan/FindPanPage.tsx')),
  '/user/epan': page(() => import('./pan/EPanPage.tsx')),
  '/user/tokens': page(() => import('./uti/TokensPage.tsx')),
  '/user/upi-qr': page(() => import('./wallet/UpiQrPage.tsx')),
  '/user/insurance': page(() => import('./uti/InsurancePage.tsx')),
  '/user/giftcards': GiftCards,
  '/user/giftcards/:id': GiftCards,
  '/user/upi-atm': page(() => import('./banking/UpiAtmPage.tsx')),
  '/user/uti-agent': page(() => import('./uti/UtiAgentPage.tsx')),
  '/user/refer': page(() => import('./team/ReferPage.tsx')),
  '/user/plan': page(() => import('./team/PlanPage.tsx')),
  '/user/downloads': page(() => import('./accounts/DownloadsPage.tsx')),
  '/user/api-access': page(() => import('./partners/ApiAccessPage.tsx')),
  '/user/certificate': page(() => import('./accounts/CertificatePage.tsx')),
  '/user/invoice/:id': page(() => import('./accounts/InvoicePage.tsx')),
  '/user/api-docs': ApiDocs,
};

const adminPages: Record<string, Page> = {
  '/admin': page(() => import('./console/AdminDashboardPage.tsx')),
  '/admin/search': page(() => import('./console/AdminSearchPage.tsx')),
  '/admin/users': page(() => import('./console/AdminUsersPage.tsx')),
  '/admin/kyc': page(() => import('./console/AdminKycPage.tsx')),
  '/admin/recharges': page(() => import('./recharge/AdminRechargesPage.tsx')),
  '/admin/disputes': page(() => import('./recharge/AdminDisputesPage.tsx')),
  '/admin/orders/:svc': page(() => import('./uti/AdminOrdersPage.tsx')),
  '/admin/uti-wallet': page(() => import('./uti/AdminUtiWalletPage.tsx')),
  '/admin/ledger': page(() => import('./wallet/AdminLedgerPage.tsx')),
  '/admin/complaints': page(() => import('./messaging/AdminComplaintsPage.tsx')),
  '/admin/plans': page(() => import('./team/AdminPlansPage.tsx')),
  '/admin/apis': page(() => import('./recharge/AdminApisPage.tsx')),
  '/admin/operators': page(() => import('./recharge/AdminOperatorsPage.tsx')),
  '/admin/messages': page(() => import('./messaging/AdminMessagesPage.tsx')),
  '/admin/webhook-log': page(() => import('./uti/AdminHookLogPage.tsx')),
  '/admin/hubble': page(() => import('./gifts/AdminHubblePage.tsx')),
  '/admin/gift-brands': page(() => import('./gifts/AdminGiftBrandsPage.tsx')),
  '/admin/gift-rates': page(() => import('./gifts/AdminGiftRatesPage.tsx')),
  '/admin/billers': page(() => import('./bills/AdminBillersPage.tsx')),
  '/admin/shop': page(() => import('./shop/AdminShopPage.tsx')),
  '/admin/gift-orders': page(() => import('./gifts/AdminGiftOrdersPage.tsx')),
  '/admin/gift-settings': page(() => import('./gifts/AdminGiftSettingsPage.tsx')),
  '/admin/psa': page(() => import('./uti/AdminPsaPage.tsx')),
  '/admin/banners': page(() => import('./messaging/AdminBannersPage.tsx')),
  '/admin/reports': page(() => import('./console/AdminReportsAllPage.tsx')),
  '/admin/live': page(() => import('./recharge/AdminLiveRechargePage.tsx')),
  '/admin/payouts': page(() => import('./wallet/AdminPayoutsPage.tsx')),
  '/admin/insurance': page(() => import('./console/AdminInsurancePage.tsx')),
  '/admin/charges': page(() => import('./console/AdminChargesPage.tsx')),
  '/admin/pending': page(() => import('./console/AdminPendingPage.tsx')),
  '/admin/bank': page(() => import('./banking/AdminBankPendingPage.tsx')),
  '/admin/pan-apps': page(() => import('./pan/AdminPaamPage.tsx')),
  '/admin/paam-log': page(() => import('./pan/AdminPaamLogPage.tsx')),
  '/admin/wallet-pending': page(() => import('./wallet/AdminWalletPendingPage.tsx')),
  '/admin/whitelabel': page(() => import('./console/AdminWhiteLabelPage.tsx')),
  '/admin/partners': page(() => import('./partners/AdminPartnersPage.tsx')),
  '/admin/staff': page(() => import('./console/AdminStaffPage.tsx')),
  '/admin/services': page(() => import('./console/AdminServicesPage.tsx')),
  '/admin/upi-atm': page(() => import('./banking/AdminUpiAtmPage.tsx')),
  '/admin/promo': page(() => import('./wallet/AdminPromoPage.tsx')),
  '/admin/mobikwik': page(() => import('./bills/AdminMobikwikPage.tsx')),
  '/admin/notice': page(() => import('./messaging/AdminNoticePage.tsx')),
  '/admin/notifications': page(() => import('./messaging/AdminNotificationsPage.tsx')),
  '/admin/mail': page(() => import('./messaging/AdminMailPage.tsx')),
  '/admin/downloads': page(() => import('./messaging/AdminDownloadsPage.tsx')),
  '/admin/settings': page(() => import('./console/AdminSettingsPage.tsx')),
  '/admin/audit': page(() => import('./console/AdminAuditPage.tsx')),
};

/** The page behind a route of the signed-in areas. */
export function pageAt(route: string): Page | undefined {
  const pages = { ...memberPages, ...adminPages };
  const path = Object.keys(pages).find((known) => matchPath(known, route));
  return path === undefined ? undefined : pages[path];
}

function guarded(path: string, Screen: Page) {
  const key = serviceKeyOfRoute(path);
  return key ? (
    <ServiceGuard svc={key}>
      <Screen />
    </ServiceGuard>
  ) : (
    <Screen />
  );
}

const pagesOf = (pages: Record<string, Page>): RouteObject[] =>
  Object.entries(pages).map(([path, Screen]) => ({ path, element: guarded(path, Screen) }));

const routes: RouteObject[] = [
  {
    element: <PublicLayout />,
    children: [
      { path: '/', element: isInstalledApp() ? <Navigate to="/user" replace /> : <LandingPage /> },
      { path: '/about', element: <AboutPage /> },
      { path: '/contact', element: <ContactPage /> },
      { path: '/api-docs', element: <ApiDocs /> },
      { path: '/terms', element: <LegalPage page="terms" /> },
      { path: '/privacy', element: <LegalPage page="privacy" /> },
      { path: '/refund', element: <LegalPage page="refund" /> },
    ],
  },
  { path: '/login', element: <SignInScreen /> },
  { path: '/admin-login', element: <SignInScreen admin /> },
  { path: '/register', element: <RegisterScreen /> },
  { path: '/forgot', element: <ForgotPasswordScreen /> },
  { path: '/activate', element: <ActivateAccountScreen /> },
  { element: <UserShell />, children: pagesOf(memberPages) },
  { element: <AdminLayout />, children: pagesOf(adminPages) },
  ...(clientSettings().demo ? [{ path: '/kit', element: <KitPage /> }] : []),
  { path: '*', element: <Navigate to="/" replace /> },
];

export const AppRoutes = () => useRoutes(routes);
