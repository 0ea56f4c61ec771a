import { tokenStore } from './frame/token.ts';
import { pageAt } from './routes.tsx';

/** What members open most, and so what should open without waiting. */
const AHEAD = [
  '/user/wallet',
  '/user/reports',
  '/user/recharge',
  '/user/bills',
  '/user/profile',
  '/user/team',
  '/user/support',
  '/user/uti-pan',
  '/user/upi-atm',
  '/user/tokens',
  '/user/nsdl-pan',
];

const currentPath = () => location.hash.slice(1).split('?')[0]!;

/** The first page arrives while the session is being restored, not after it. */
export function fetchFirstPage() {
  if (tokenStore.get()) void pageAt(currentPath())?.fetch();
}

function fetchAhead() {
  for (const route of AHEAD) void pageAt(route)?.fetch();
  new Image().src = '/brand/utiitsl-logo.png';
}

/** Fetches a member's pages while the browser has nothing else to do. Gives back how to give that up. */
export function prefetchPages(): () => void {
  if (!tokenStore.get() || currentPath().startsWith('/admin')) return () => {};
  if ('requestIdleCallback' in window) {
    const waiting = requestIdleCallback(fetchAhead, { timeout: 4_000 });
    return () => cancelIdleCallback(waiting);
  }
  const waiting = setTimeout(fetchAhead, 2_500);
  return () => clearTimeout(waiting);
}
