// Keeps one page for the time without a connection, and the pictures of gift cards. Everything else comes from the
// network, so that a new build is there at once.

const OFFLINE = 'kavro-offline-v1';
const OFFLINE_PAGE = '/offline.html';
const GIFT_PICTURES = 'kavro-giftimg-v1';
const MOST_PICTURES = 600;

async function keepOfflinePage() {
  const page = await fetch(new Request(OFFLINE_PAGE, { cache: 'reload' }));
  if (page.ok) await (await caches.open(OFFLINE)).put(OFFLINE_PAGE, page);
}

self.addEventListener('install', (event) => {
  self.skipWaiting();
  event.waitUntil(keepOfflinePage().catch(() => {}));
});

async function takeOver() {
  const older = (await caches.keys()).filter((name) => name.startsWith('kavro-offline-') && name !== OFFLINE);
  await Promise.all(older.map((name) => caches.delete(name)));
  // The browser then asks for a page while this worker is still being started.
  await self.registration.navigationPreload?.enable().catch(() => {});
  await self.clients.claim();
}

self.addEventListener('activate', (event) => event.waitUntil(takeOver()));

async function keepPicture(pictures, request, picture) {
  await pictures.put(request, picture);
  const kept = await pictures.keys();
  if (kept.length > MOST_PICTURES) await pictures.delete(kept[0]);
}

/** A changed picture has a new address, so a kept one is never asked for again. */
async function giftPicture(event) {
  const pictures = await caches.open(GIFT_PICTURES).catch(() => null);
  const kept = await pictures?.match(event.request);
  if (kept) return kept;
  const answer = await fetch(event.request);
  if (pictures && answer.ok && answer.headers.get('Content-Type')?.startsWith('image/')) {
    event.waitUntil(keepPicture(pictures, event.request, answer.clone()).catch(() => {}));
  }
  return answer;
}

const offlinePage = async () =>
  (await caches.open(OFFLINE)).match(OFFLINE_PAGE, { ignoreSearch: true }).catch(() => undefined);

/** A shared store link says with a 503 page of its own why it leads nowhere now. */
const STORE_LINK = /^(\/portal_api)?\/s(\.php$|\/)/;

/** What the browser has asked for ahead. Without a connection some browsers answer with an error instead of failing. */
async function answerAhead(preloadResponse) {
  const answer = await preloadResponse;
  return answer?.type === 'error' ? undefined : answer;
}

async function page({ request, preloadResponse }) {
  try {
    const answer = (await answerAhead(preloadResponse)) ?? (await fetch(request));
    const ownPage = answer.status === 503 && STORE_LINK.test(new URL(request.url).pathname);
    const down = [502, 503, 504].includes(answer.status) && !ownPage;
    return (down && (await offlinePage())) || answer;
  } catch {
    return (await offlinePage()) ?? Response.error();
  }
}

self.addEventListener('fetch', (event) => {
  const { request } = event;
  if (request.mode === 'navigate') event.respondWith(page(event));
  else if (
    request.method === 'GET' &&
    request.destination === 'image' &&
    request.url.includes('/media/giftcards/')
  ) {
    event.respondWith(giftPicture(event));
  }
});
