import { useEffect, useLayoutEffect, useRef } from 'react';
import { HashRouter, useLocation, useNavigationType } from 'react-router';
import { ActivationSheet } from './accounts/ActivationSheet.tsx';
import { LockScreen } from './accounts/LockScreen.tsx';
import { NetworkNotice } from './frame/NetworkNotice.tsx';
import { isInstalledApp } from './frame/native.ts';
import { OverlayLayer } from './frame/OverlayLayer.tsx';
import { PullToRefresh } from './frame/PullToRefresh.tsx';
import { ErrorBoundary } from './frame/problem.tsx';
import { AuthProvider } from './frame/session.tsx';
import { UpdateSheet } from './frame/UpdateSheet.tsx';
import { fetchFirstPage, prefetchPages } from './prefetch.ts';
import { AppRoutes } from './routes.tsx';

fetchFirstPage();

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
  useEffect(prefetchPages, []);
  return (
    <>
      <OverlayLayer />
      <AuthProvider>
        <LockScreen>
          {isInstalledApp() && <PullToRefresh />}
          <HashRouter useTransitions={false}>
            <RouteSignal />
            <PageTop />
            <UpdateSheet />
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
