/*
 * Maps URL paths to screens and hands the table to the router's hook. Public pages share one
 * layout, member pages come from `routesOf` inside the user shell with `guarded` wrapped around
 * their screens, and the admin area gets everything below `/admin/`. The table is built once, when
 * the module loads, so the installed-app and demo checks keep their first answer until the app is
 * loaded again. A path that nothing else matches goes to `/`.
 */
import type { ComponentType } from 'react';
import { Navigate, type RouteObject, useRoutes } from 'react-router';
import { isInstalledApp } from './frame/native.ts';
import { clientSettings } from './frame/settings.ts';
import { serviceKeyOfRoute } from './frame/switches.ts';
import { page, routesOf } from './kit/page.tsx';
import { memberPages, office, publicFrame, publicPages, signedOutPages } from './pages.ts';
import { ServiceGuard } from './shell/ServiceGuard.tsx';
import { UserShell } from './shell/UserShell.tsx';

const PublicLayout = page(publicFrame);
const LandingPage = page(publicPages['/']);
const AboutPage = page(publicPages['/about']);
const ContactPage = page(publicPages['/contact']);
const ApiDocs = page(publicPages['/api-docs']);
const LegalPage = page(publicPages['/terms']);
const SignInScreen = page(signedOutPages['/login']);
const RegisterScreen = page(signedOutPages['/register']);
const ForgotPasswordScreen = page(signedOutPages['/forgot']);
const ActivateAccountScreen = page(signedOutPages['/activate']);
const AdminRoutes = page(office);
const KitPage = page(() => import('./gallery/KitPage.tsx'));

/** They close their counters themselves, and go on showing what was paid for. */
const KEEPING_ORDERS = [
  '/user/giftcards',
  '/user/upi-atm',
  '/user/bank-account',
  '/user/nsdl-pan',
  '/user/uti-pan',
  '/user/pan-apply',
];

function guarded(path: string, Screen: ComponentType) {
  // No key means no guard. That happens for the paths in KEEPING_ORDERS and for a path that
  // `serviceKeyOfRoute` knows no service for; in both cases the bare screen is rendered.
  const key = KEEPING_ORDERS.includes(path) ? undefined : serviceKeyOfRoute(path);
  return key ? (
    <ServiceGuard svc={key}>
      <Screen />
    </ServiceGuard>
  ) : (
    <Screen />
  );
}

/**
 * One LegalPage serves three paths and learns from its `page` prop which text is meant. The
 * sign-in screen is likewise shared, with `admin` set for `/admin-login`.
 */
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
  { element: <UserShell />, children: routesOf(memberPages, guarded) },
  { path: '/admin/*', element: <AdminRoutes /> },
  ...(clientSettings().demo ? [{ path: '/kit', element: <KitPage /> }] : []),
  { path: '*', element: <Navigate to="/" replace /> },
];

export const AppRoutes = () => useRoutes(routes);
