import { launchOver } from './frame/boot.ts';
import { fetchScreen } from './frame/modules.ts';
import { tokenStore } from './frame/token.ts';
import { fetchOverlays } from './kit/page.tsx';
import { AHEAD, filesAt, memberPages } from './pages.ts';

const idle = () =>
  new Promise<unknown>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: 4_000 });
    else setTimeout(resolve, 2_500);
  });

/** Fetches what is likely to come next, once the first page has all it needs and the browser nothing else to do. */
export async function fetchAhead() {
  await launchOver;
  await idle();
  fetchOverlays();
  if (location.hash.startsWith('#/login')) for (const load of filesAt('/user')) void fetchScreen(load);
  if (!tokenStore.get() || location.hash.startsWith('#/admin')) return;
  for (const route of AHEAD) void fetchScreen(memberPages[route]!);
  new Image().src = '/brand/utiitsl-logo.png';
}
