import type { Load } from './frame/modules.ts';
import { memberFrame } from './shell/memberFrame.ts';

// Every page of the app by its address. Its file is fetched when somebody goes there.

const signIn = () => import('./accounts/SignInPage.tsx');
const legal = () => import('./website/LegalPage.tsx');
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

export const adminFrame = () => import('./shell/AdminLayout.tsx');

export const adminPages: Record<string, Load> = {
  '/admin': () => import('./console/AdminDashboardPage.tsx'),
  '/admin/search': () => import('./console/AdminSearchPage.tsx'),
  '/admin/users': () => import('./console/AdminUsersPage.tsx'),
  '/admin/kyc': () => import('./console/AdminKycPage.tsx'),
  '/admin/recharges': () => import('./routing/AdminRechargesPage.tsx'),
  '/admin/disputes': () => import('./routing/AdminDisputesPage.tsx'),
  '/admin/orders/:svc': () => import('./uti/AdminOrdersPage.tsx'),
  '/admin/uti-wallet': () => import('./uti/AdminUtiWalletPage.tsx'),
  '/admin/ledger': () => import('./wallet/AdminLedgerPage.tsx'),
  '/admin/complaints': () => import('./messaging/AdminComplaintsPage.tsx'),
  '/admin/plans': () => import('./team/AdminPlansPage.tsx'),
  '/admin/apis': () => import('./routing/AdminApisPage.tsx'),
  '/admin/operators': () => import('./routing/AdminOperatorsPage.tsx'),
  '/admin/messages': () => import('./messaging/AdminMessagesPage.tsx'),
  '/admin/webhook-log': () => import('./uti/AdminHookLogPage.tsx'),
  '/admin/hubble': () => import('./gifts/AdminHubblePage.tsx'),
  '/admin/gift-brands': () => import('./gifts/AdminGiftBrandsPage.tsx'),
  '/admin/gift-rates': () => import('./gifts/AdminGiftRatesPage.tsx'),
  '/admin/billers': () => import('./bills/AdminBillersPage.tsx'),
  '/admin/shop': () => import('./shop/AdminShopPage.tsx'),
  '/admin/gift-orders': () => import('./gifts/AdminGiftOrdersPage.tsx'),
  '/admin/gift-settings': () => import('./gifts/AdminGiftSettingsPage.tsx'),
  '/admin/psa': () => import('./uti/AdminPsaPage.tsx'),
  '/admin/banners': () => import('./messaging/AdminBannersPage.tsx'),
  '/admin/reports': () => import('./console/AdminReportsAllPage.tsx'),
  '/admin/live': () => import('./routing/AdminLiveRechargePage.tsx'),
  '/admin/payouts': () => import('./wallet/AdminPayoutsPage.tsx'),
  '/admin/insurance': () => import('./console/AdminInsurancePage.tsx'),
  '/admin/charges': () => import('./console/AdminChargesPage.tsx'),
  '/admin/pending': () => import('./console/AdminPendingPage.tsx'),
  '/admin/bank': () => import('./banking/AdminBankPendingPage.tsx'),
  '/admin/pan-apps': () => import('./pan/AdminPaamPage.tsx'),
  '/admin/paam-log': () => import('./pan/AdminPaamLogPage.tsx'),
  '/admin/wallet-pending': () => import('./wallet/AdminWalletPendingPage.tsx'),
  '/admin/whitelabel': () => import('./console/AdminWhiteLabelPage.tsx'),
  '/admin/partners': () => import('./partners/AdminPartnersPage.tsx'),
  '/admin/staff': () => import('./console/AdminStaffPage.tsx'),
  '/admin/services': () => import('./console/AdminServicesPage.tsx'),
  '/admin/upi-atm': () => import('./banking/AdminUpiAtmPage.tsx'),
  '/admin/promo': () => import('./wallet/AdminPromoPage.tsx'),
  '/admin/mobikwik': () => import('./bills/AdminMobikwikPage.tsx'),
  '/admin/notice': () => import('./messaging/AdminNoticePage.tsx'),
  '/admin/notifications': () => import('./messaging/AdminNotificationsPage.tsx'),
  '/admin/mail': () => import('./messaging/AdminMailPage.tsx'),
  '/admin/downloads': () => import('./messaging/AdminDownloadsPage.tsx'),
  '/admin/settings': () => import('./console/AdminSettingsPage.tsx'),
  '/admin/audit': () => import('./console/AdminAuditPage.tsx'),
};

// biome-ignore lint/suspicious/noExplicitAny: to be fetched, a page needs none of its properties
type AnyLoad = Load<any>;

const AREAS: { frame?: AnyLoad; pages: Record<string, AnyLoad> }[] = [
  { frame: publicFrame, pages: publicPages },
  { pages: signedOutPages },
  { frame: memberFrame, pages: memberPages },
  { frame: adminFrame, pages: adminPages },
];

/** The files that an address needs: the frame of its area and the page in it. */
export function filesAt(path: string) {
  const area = AREAS.find(({ pages }) => Object.hasOwn(pages, path));
  return area ? [...(area.frame ? [area.frame] : []), area.pages[path]!] : [];
}
