/*
 * Puts the client's frame together. The session provider wraps all but the overlay layer, the lock
 * screen wraps the router and the sheets beside it, and what needs the router's hooks stands
 * inside HashRouter. The error boundary surrounds the routes alone, so a page that fails to render
 * leaves the notices around it standing.
 */
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { HashRouter, useLocation } from 'react-router';
import { ActivationSheet } from './accounts/activation/ActivationSheet.tsx';
import { InstallPrompt } from './accounts/install/InstallPrompt.tsx';
import { LockScreen } from './accounts/lock/LockScreen.tsx';
import { NetworkNotice } from './frame/NetworkNotice.tsx';
import { isInstalledApp } from './frame/native.ts';
import { OverlayLayer } from './frame/OverlayLayer.tsx';
import { PagePlace } from './frame/PagePlace.tsx';
import { PullToRefresh } from './frame/PullToRefresh.tsx';
import { AuthProvider } from './frame/session.tsx';
import { isUpdateAvailable, watchUpdate } from './frame/updates.ts';
import { overlay } from './kit/page.tsx';
import { AppRoutes } from './routes.tsx';
import { ErrorBoundary } from './shell/problem.tsx';

const UpdateSheet = overlay(() => import('./shell/UpdateSheet.tsx'));

/** Tells the frame that another page came. The browser's own event knows no links, and on the way back comes too late. */
function RouteSignal() {
  const { pathname } = useLocation();
  // A layout effect runs before the browser paints, so listeners hear of the page before it is
  // seen. It also fires for the first page. A change in the query alone sends nothing, since only
  // the path is watched.
  useLayoutEffect(() => {
    if (pathname) window.dispatchEvent(new Event('kavro:page'));
  }, [pathname]);
  return null;
}

export function App() {
  const updateAvailable = useSyncExternalStore(watchUpdate, isUpdateAvailable);
  return (
    <>
      <OverlayLayer />
      <AuthProvider>
        <LockScreen>
          {isInstalledApp() && <PullToRefresh />}
          <HashRouter useTransitions={false}>
            <RouteSignal />
            <PagePlace />
            {updateAvailable && <UpdateSheet />}
            <NetworkNotice />
            <ErrorBoundary>
              <AppRoutes />
            </ErrorBoundary>
          </HashRouter>
          <ActivationSheet />
          <InstallPrompt />
        </LockScreen>
      </AuthProvider>
    </>
  );
}
