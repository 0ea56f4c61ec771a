/*
 * Runs the token store, the API calls, the question of who is signed in and the permission rules
 * against a simulated page and network. The replaced `fetch` notes each request in `asked` and
 * replies with what the test's `answer` gives for it. Storages and counters are new before each
 * test, but the imported modules are loaded once, so what they hold in memory is not reset here.
 */
import assert from 'node:assert/strict';
import test, { beforeEach } from 'node:test';
import type { SessionUser } from '../../contract/account.ts';
import { ApiError, callApi, callApiCached, setSessionEndHandler, unanswered } from './api.ts';
import { askUser, askUserAhead, userKnownAhead } from './ask-user.ts';
import { screenDataCache } from './caches.ts';
import { deviceTokenStore } from './device-tokens.ts';
import { can, mayCopy, restoreUser } from './session-rules.ts';
import { endReason, forgetReturn, keepForReturn, tokenStore } from './token.ts';

/**
 * Stands in for the browser's storage and, like it, gives null for a missing key. `values` is open
 * so that a test can count what is left.
 */
class Kept {
  values = new Map<string, string>();
  getItem = (key: string) => this.values.get(key) ?? null;
  setItem = (key: string, value: string) => void this.values.set(key, value);
  removeItem = (key: string) => void this.values.delete(key);
}

type Answer = { http?: number; body: unknown };

/**
 * A real `EventTarget`, so events sent to the window reach their listeners without a browser.
 */
const page = new EventTarget() as EventTarget & { sessionStorage: Kept; localStorage: Kept };
Object.assign(globalThis, { window: page, document: { querySelector: () => null } });
let asked: Array<{ url: string; headers: Record<string, string>; body: Record<string, unknown> }>;
/**
 * Gets the number of the request within the test, beginning with 1, so that one request can be
 * answered differently from the next.
 */
let answer: (call: number) => Answer | Promise<Answer>;
let ended: number;

beforeEach(() => {
  page.sessionStorage = new Kept();
  page.localStorage = new Kept();
  asked = [];
  ended = 0;
  setSessionEndHandler(() => {
    ended += 1;
  });
});

globalThis.fetch = async (url, init) => {
  // `push` returns the new length, which is the number of this request.
  const call = asked.push({
    url: String(url),
    headers: init?.headers as Record<string, string>,
    body: JSON.parse(String(init?.body)),
  });
  const { http = 200, body } = await answer(call);
  // A string goes out as it is, so a test can also send what is not JSON.
  return new Response(typeof body === 'string' ? body : JSON.stringify(body), { status: http });
};

/**
 * A refusal in the service's own form. The status alone does not sign out: a 401 with another kind
 * of body must leave the token in place.
 */
const refused = {
  http: 401,
  body: { status: false, message: 'Session expired.', results: null, code: 'AUTH' },
};

test('a refused token signs out, says why once and forgets what the person saw', async () => {
  tokenStore.set('one', true);
  screenDataCache.set('profile', 'his');
  answer = () => refused;
  await assert.rejects(callApi('wallet', 'balance', { _quiet: true, page: 2 }), {
    message: 'Session expired.',
    code: 'AUTH',
    http: 401,
  });
  // The module's name becomes the address and the action goes into the body. `_quiet` is meant for
  // `callApi` itself and must not be sent.
  assert.deepEqual(asked, [
    {
      url: '/portal_api/wallet.php',
      headers: { 'Content-Type': 'application/json', Authorization: 'Bearer one' },
      body: { action: 'balance', page: 2 },
    },
  ]);
  assert.deepEqual([tokenStore.get(), ended, screenDataCache.size], [null, 1, 0]);
  // Taking the reason also removes it, so the second call finds null.
  assert.deepEqual([endReason.take(), endReason.take()], ['session', null]);

  // There is no token any more. The handler is called again, but no new reason is left behind.
  await assert.rejects(callApi('auth', 'session'));
  assert.deepEqual([endReason.take(), ended], [null, 2]);
});

test('the late refusal of an earlier token leaves the next person signed in', async () => {
  tokenStore.set('first');
  // Somebody else signs in while the request is under way. The refusal belongs to "first", so
  // "second" must stay.
  answer = () => {
    tokenStore.set('second');
    return refused;
  };
  await assert.rejects(callApi('notify', 'poll'));
  assert.deepEqual([tokenStore.get(), ended], ['second', 0]);
});

test('what is no answer of the service never signs out', async () => {
  tokenStore.set('one');
  // A page of HTML, valid JSON that holds no answer, and nothing at all.
  for (const body of ['<h1>Unauthorized</h1>', 'null', '']) {
    answer = () => ({ http: 401, body });
    await assert.rejects(callApi('wallet', 'balance'), { code: 'BAD_RESPONSE', http: 401 });
  }
  answer = () => Promise.reject(new TypeError('Failed to fetch'));
  await assert.rejects(callApi('wallet', 'balance'), { code: 'NETWORK', http: 0 });
  assert.deepEqual([tokenStore.get(), ended], ['one', 0]);
});

test('what a phone without a connection never sent is told apart from what got no answer', async (t) => {
  // It is set on the object itself and deleted afterwards, so the later tests do not run offline.
  Object.defineProperty(navigator, 'onLine', { value: false, configurable: true });
  t.after(() => Reflect.deleteProperty(navigator, 'onLine'));
  const failure = await callApi('recharge', 'submit').catch((error: ApiError) => error);
  assert.deepEqual([(failure as ApiError).code, unanswered(failure), asked.length], ['OFFLINE', false, 0]);
});

test('an unpaid activation opens the activation sheet once', async () => {
  let opened = 0;
  page.addEventListener('kavro:activate', () => {
    opened += 1;
  });
  answer = () => ({
    http: 402,
    body: { status: false, message: '', results: 7, code: 'ACTIVATION_REQUIRED' },
  });
  // An empty message is replaced by a general one, and `results` travels on the error as `data`.
  await assert.rejects(callApi('recharge', 'submit'), { message: 'Request failed', data: 7 });
  // The administrator took money from somebody who has not paid his.
  await assert.rejects(callApi('admin', 'wallet_adjust'));
  assert.equal(opened, 1);
});

test('equal questions share one answer, but not a failure and not with the next person', async () => {
  // Only the first request fails. Later answers carry their own number, which shows whether a
  // value was fetched or remembered.
  answer = (call) => ({ body: { status: call !== 1, message: 'No', results: call } });
  const plans = () => callApiCached<number>('recharge', 'plans', { op: 1 });
  // Both ask before either has an answer, so one request serves both and its failure reaches both.
  const both = await Promise.allSettled([plans(), plans()]);
  assert.deepEqual([both.map(({ status }) => status), asked.length], [['rejected', 'rejected'], 1]);
  // The failure was not kept, so request 2 goes out, and its answer serves the second call as
  // well.
  assert.deepEqual([await plans(), await plans()], [2, 2]);
  tokenStore.set('somebody');
  assert.equal(await plans(), 3);
});

test('who comes back from a gateway within 45 minutes is signed in, once', ({ mock }) => {
  mock.timers.enable({ apis: ['Date'] });
  for (const [minutes, token] of [
    [30, 'one'],
    [50, null],
  ] as const) {
    tokenStore.set('one');
    keepForReturn();
    // An empty session storage stands for a tab that lost its token. Only what `keepForReturn` put
    // into the local storage can bring it back: after 30 minutes it does, after 50 it does not,
    // and either way it is gone afterwards.
    page.sessionStorage = new Kept();
    mock.timers.tick(minutes * 60_000);
    assert.equal(tokenStore.get(), token);
    assert.equal(page.localStorage.values.size, 0);
  }
  tokenStore.set('one');
  keepForReturn();
  forgetReturn();
  page.sessionStorage = new Kept();
  assert.equal(tokenStore.get(), null, 'The next tab belongs to whoever opens it');

  tokenStore.set('trusted', true);
  keepForReturn();
  // A token stored with `true` must not get a second entry for the return.
  assert.equal(page.localStorage.values.size, 1);
});

test('everybody who shares a browser has a device token of his own, by each of his names', () => {
  const who = (number: number) => ({ username: `RT000${number}`, mobile_no: `900000000${number}` });
  // What cannot be read must not keep new tokens from being stored.
  page.localStorage.setItem('kavro_device_tokens', 'broken');
  deviceTokenStore.set(who(1), 'one');
  deviceTokenStore.set(who(2), 'two');
  // A name is found despite a space before it and small letters, a mobile number works as well,
  // and an unknown name gives an empty string.
  assert.deepEqual([' rt0001', '9000000002', 'RT0003'].map(deviceTokenStore.get), ['one', 'two', '']);
  // Clearing takes away both names of this person and leaves the other's token.
  deviceTokenStore.clear(who(1));
  assert.deepEqual(['RT0001', '9000000001', 'RT0002'].map(deviceTokenStore.get), ['', '', 'two']);
});

test('restoring asks four times while nobody answers, and stops at a refusal', async () => {
  // `after` is the token that is stored once the question has gone out. Another value than "one"
  // plays a change of person.
  const attempt = async (failure: ApiError, after = 'one') => {
    const waits: number[] = [];
    let token = 'one';
    const found = await restoreUser({
      token: () => token,
      ask: async () => {
        token = after;
        throw failure;
      },
      wait: async (ms) => waits.push(ms),
    });
    return [found, waits];
  };
  const offline = new ApiError('Network error', 'NETWORK');
  // Four questions have three waits between them, 1,200 ms times 1, 2 and 3. Nothing is waited for
  // after the last.
  assert.deepEqual(await attempt(offline), ['unreachable', [1_200, 2_400, 3_600]]);
  assert.deepEqual(await attempt(new ApiError('Not for you', 'FORBIDDEN', 403)), ['refused', []]);
  // The change shows after the first wait, when "two" is compared with the "one" that was asked
  // about.
  assert.deepEqual(await attempt(offline, 'two'), ['changed', [1_200]]);
});

test('who is signed in is asked ahead once, and never told to the next person', async () => {
  answer = (call) =>
    call === 3 ? refused : { body: { status: true, results: { user: { user_id: call } } } };
  const known = () => userKnownAhead()?.user_id;
  // Without a token there is nobody to ask about, so no request goes out.
  await askUserAhead();
  assert.equal(asked.length, 0);

  tokenStore.set('one');
  await askUserAhead();
  // `askUser` takes the answer that was fetched ahead, so the count stays at 1.
  assert.deepEqual([known(), (await askUser()).user_id, asked.length], [1, 1, 1]);
  // That answer has been used, so this sends request 2. It belongs to "one" and must not be shown
  // once "two" is stored.
  await askUserAhead();
  tokenStore.set('two');
  assert.equal(known(), undefined);
  // Request 3 is the refused one, and it signs "two" out.
  await assert.rejects(askUser(), { http: 401 });
  assert.deepEqual([asked.length, tokenStore.get()], [3, null]);
});

test('staff may do and copy what their permissions say', () => {
  const staff = (...perms: string[]) => ({ usertype: 'staff', perms }) as SessionUser;
  const admin = { usertype: 'mainadmin' } as SessionUser;
  // The administrator has no list and may still do it, since only staff are held to theirs.
  assert.deepEqual(
    [can(staff('view_users'), 'view_users'), can(staff('view_users'), 'kyc_view'), can(admin, 'kyc_view')],
    [true, false, true],
  );
  for (const [who, route, allowed] of [
    [admin, '/user', true],
    [staff('nsdl_desk'), '/admin/pan-apps?q=1', true],
    [staff('nsdl_desk'), '/admin/users', false],
    [staff('view_users'), '/admin/pan-apps', false],
    [{ usertype: 'retailer' } as SessionUser, '/admin/pan-apps', false],
    [null, '/admin/pan-apps', false],
  ] as const) {
    assert.equal(mayCopy(who, route), allowed, `${who?.usertype} ${route}`);
  }
});

test('an answer that never comes ends like a cut line, later for the office than for a sale', async (t) => {
  const limits: number[] = [];
  // Notes the limit and gives a signal that has already ended, so the test need not wait for it.
  t.mock.method(AbortSignal, 'timeout', (limit: number) => {
    limits.push(limit);
    return AbortSignal.abort();
  });
  t.mock.method(globalThis, 'fetch', async (_: string, { signal }: RequestInit) => signal!.throwIfAborted());
  for (const module of ['recharge', 'admin'])
    await assert.rejects(callApi(module, 'submit', { _quiet: true }), { code: 'NETWORK', http: 0 });
  // The limits stand in the order of the calls: recharge first, then admin.
  const [sale, office] = limits as [number, number];
  assert.ok(sale > 90_000 && office > sale);
});

test('the wait also ends in a browser that has no limits of its own', async (t) => {
  const { timeout } = AbortSignal;
  t.after(() => Object.assign(AbortSignal, { timeout }));
  // Without this function `timeLimit` falls back to a timer of its own, which the mocked clock can
  // move.
  Object.assign(AbortSignal, { timeout: undefined });
  t.mock.timers.enable({ apis: ['setTimeout'] });
  t.mock.method(globalThis, 'fetch', (_: string, { signal }: RequestInit) => {
    const cut = new Promise((_, fail) => signal!.addEventListener('abort', () => fail(signal!.reason)));
    // The clock moves only after the promise has been handed back. Nothing but the abort ends it,
    // and 120 seconds must be enough for a sale's limit.
    queueMicrotask(() => t.mock.timers.tick(120_000));
    return cut;
  });
  await assert.rejects(callApi('recharge', 'submit', { _quiet: true }), { code: 'NETWORK', http: 0 });
});
