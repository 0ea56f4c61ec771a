import { useLayoutEffect, useRef, useSyncExternalStore } from 'react';
import { HashRouter, useLocation, useNavigationType } from 'react-router';
import { ActivationSheet } from './accounts/ActivationSheet.tsx';
import { LockScreen } from './accounts/LockScreen.tsx';
import { NetworkNotice } from './frame/NetworkNotice.tsx';
import { isInstalledApp } from './frame/native.ts';
import { OverlayLayer } from './frame/OverlayLayer.tsx';
import { PullToRefresh } from './frame/PullToRefresh.tsx';
import { overlay } from './frame/page.tsx';
import { ErrorBoundary } from './frame/problem.tsx';
import { AuthProvider } from './frame/session.tsx';
import { isUpdateAvailable, watchUpdate } from './frame/updates.ts';
import { AppRoutes } from './routes.tsx';

const UpdateSheet = overlay(() => import('./frame/UpdateSheet.tsx'));

/** The router changes the address without the browser's own event, by which the frame knows that the route changed. */
function RouteSignal() {
  const { key } = useLocation();
  useLayoutEffect(() => {
    if (key) window.dispatchEvent(new HashChangeEvent('hashchange'));
  }, [key]);
  return null;
}

/** A page that is opened begins at its top. On the way back the browser finds the old place by itself. */
function PageTop() {
  const { pathname } = useLocation();
  const kind = useRef('');
  kind.current = useNavigationType();
  useLayoutEffect(() => {
    if (pathname && kind.current !== 'POP') window.scrollTo(0, 0);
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
            <PageTop />
            {updateAvailable && <UpdateSheet />}
            <NetworkNotice />
            <ErrorBoundary>
              <AppRoutes />
            </ErrorBoundary>
          </HashRouter>
          <ActivationSheet />
        </LockScreen>
      </AuthProvider>
    </>
  );
}
