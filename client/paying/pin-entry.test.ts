/*
 * Runs pinEntry without its dialog, against a made-up storage, network, platform key and clock.
 * `open` builds an entry and records what it submits; a test then types, answers the fingerprint
 * prompt through `recognise`, moves the clock and lets promises settle. The order matters, since
 * most cases are about what is still under way when something else happens. The tests share
 * `kept`, `asked` and `recognise`, so they cannot overlap.
 */
import assert from 'node:assert/strict';
import test, { beforeEach, mock } from 'node:test';
import { ApiError } from '../frame/api.ts';
import { keepFor } from '../frame/storage.ts';
import { type Caller, type Credentials, EMPTY, type PinView, pinEntry } from './pin-entry.ts';

const kept = new Map<string, string>();
// From here on the pay token is kept under its key with this account at the end,
// kavro_paytoken_RT0007, which is where the tests plant it and look for it.
keepFor('RT0007');
let asked: string[] = [];
/** What the phone's own prompt waits for. */
let recognise: (known: boolean) => void;

// Has to be in place before the first entry opens: deviceVerifyAvailable keeps its first answer
// for as long as the module lives.
Object.assign(globalThis, {
  window: Object.assign(new EventTarget(), {
    localStorage: {
      getItem: (key: string) => kept.get(key) ?? null,
      setItem: (key: string, value: string) => kept.set(key, value),
      removeItem: (key: string) => kept.delete(key),
    },
  }),
  document: { querySelector: () => null },
  PublicKeyCredential: { isUserVerifyingPlatformAuthenticatorAvailable: async () => true },
  fetch: async (_: string, { body }: { body: string }) => {
    asked.push(body);
    // Each request succeeds with the same token, so finding 'fresh' in the storage shows that it
    // came from an answer.
    return Response.json({ status: true, message: '', results: { pay_token: 'fresh' } });
  },
});
Object.defineProperty(navigator, 'credentials', {
  value: {
    get: () =>
      new Promise((done, fail) => {
        // The prompt stays open until a test calls this, which lets digits or a close come in
        // between. It is set only once the prompt has been asked for.
        recognise = (known) => (known ? done({}) : fail(new Error('Cancelled')));
      }),
  },
});

mock.timers.enable({ apis: ['setTimeout', 'Date'] });

/**
 * setImmediate is not among the mocked timers, so it still fires, and by then the waiting promise
 * callbacks have run.
 */
const settle = () => new Promise((done) => setImmediate(done));

beforeEach(() => {
  kept.clear();
  kept.set('kavro_webauthn', btoa('key'));
  asked = [];
});

/** An open dialog whose caller answers as told. */
async function open(onSubmit: Caller['onSubmit'], onFail?: Caller['onFail']) {
  let view: PinView = EMPTY;
  const sent: Credentials[] = [];
  const caller: Caller = {
    onSubmit: (credentials) => {
      // Noted before the caller answers, so an attempt that is refused or never ends counts too.
      sent.push(credentials);
      return onSubmit(credentials);
    },
    onFail,
  };
  const entry = pinEntry(
    () => caller,
    (next) => {
      view = next;
    },
  );
  // Not awaited, because opening may wait for the prompt that the test answers only later.
  void entry.open();
  await settle();
  const type = (digits: string) => [...digits].forEach(entry.digit);
  // The view is given as a function because the variable is replaced with each change; its value
  // would stay as it was at this moment.
  return { entry, type, sent, view: () => view };
}

test('the fourth digit and the fingerprint pay once between them', async () => {
  kept.set('kavro_paytoken_RT0007', 'mine');
  const { type, sent } = await open(() => new Promise(() => {}));
  // The PIN goes out a short while after its fourth digit, within 120 ms, and the 5 is one key too
  // many. The finger is recognised before the clock moves, so the later tick of 1,000 ms would
  // bring out a second payment if the PIN were still waiting.
  type('48215');
  recognise(true);
  await settle();
  mock.timers.tick(1_000);
  await settle();
  assert.deepEqual(sent, [{ pay_token: 'mine' }]);
});

test('nothing is paid after the dialog was closed', async () => {
  kept.set('kavro_paytoken_RT0007', 'mine');
  const { entry, type, sent } = await open(async () => {});
  type('4821');
  // Both ways to pay are under way here: four digits wait for the clock and the prompt for its
  // answer.
  entry.close();
  recognise(true);
  await settle();
  mock.timers.tick(1_000);
  await settle();
  assert.deepEqual(sent, []);
});

test('a fingerprint that another phone has replaced gives way to the PIN, which takes it back', async () => {
  kept.set('kavro_paytoken_RT0007', 'old');
  const { entry, type, sent, view } = await open(async (credentials) => {
    if ('pay_token' in credentials) throw new ApiError('Wrong Transaction PIN!', 'BAD_PIN');
    // The dialog is gone as soon as the PIN has paid, yet the new token must still be fetched and
    // stored.
    entry.close();
  });
  recognise(true);
  await settle();
  const { message, fingerprint, offer } = view();
  assert.deepEqual(
    [message, fingerprint, offer],
    ['Fingerprint payment expired. Please enter your PIN.', false, true],
  );
  type('4821');
  mock.timers.tick(120);
  await settle();
  assert.deepEqual(sent.at(-1), { t_pin: '4821' });
  assert.deepEqual(
    asked.map((body) => JSON.parse(body)),
    [{ action: 'pay_token_enable', t_pin: '4821' }],
  );
  assert.equal(kept.get('kavro_paytoken_RT0007'), 'fresh');
});

test('keys too many neither hide that the PIN was wrong nor begin the next one', async () => {
  const { type, sent, view } = await open(() => Promise.reject(new ApiError('Wrong', 'BAD_PIN')));
  type('4821');
  for (const extra of ['1', '2', '3']) {
    // The first of these ticks also sends the PIN and has it refused. Keys at 400, 800 and 1,200
    // ms are dropped; after 600 ms without a key, at 1,800 ms, typing counts again.
    mock.timers.tick(400);
    await settle();
    type(extra);
    assert.deepEqual([view().message, view().filled], ['Wrong', 0]);
  }
  mock.timers.tick(600);
  type('4822');
  mock.timers.tick(120);
  await settle();
  assert.deepEqual(sent, [{ t_pin: '4821' }, { t_pin: '4822' }]);
});

test('who must choose another PIN pays with it, and his old fingerprint token is gone', async () => {
  kept.set('kavro_paytoken_RT0007', 'old');
  const { entry, type, sent, view } = await open(async (credentials) => {
    if ('t_pin' in credentials && credentials.t_pin === '8253') throw new ApiError('Choose', 'NEW_PIN');
    entry.close();
  });
  recognise(false);
  await settle();
  type('8253');
  mock.timers.tick(120);
  await settle();
  assert.deepEqual([view().renewing, view().message, view().filled], [true, 'Choose', 0]);
  // The new PIN pays at once, without being typed a second time. The cancelled prompt has sent
  // nothing, so only the two PINs are on the list.
  await entry.renewed('4720');
  assert.deepEqual(sent, [{ t_pin: '8253' }, { t_pin: '4720' }]);
  assert.equal(kept.get('kavro_paytoken_RT0007'), 'fresh');
});

test('the dialog keeps what concerns the PIN and hands on the rest', async () => {
  for (const [code, stays] of [
    ['BAD_PIN', true],
    ['RATE_LIMIT', true],
    ['LOW_BALANCE', false],
  ] as const) {
    const handedOn: unknown[] = [];
    const failure = new ApiError(`It is ${code}`, code);
    const { type, view } = await open(
      () => Promise.reject(failure),
      (given) => handedOn.push(given),
    );
    type('4821');
    mock.timers.tick(120);
    await settle();
    // Handed on or not, the failure ends the busy state, and a message stays only where another
    // try at the PIN makes sense.
    assert.deepEqual([view().message, view().busy], [stays ? failure.message : '', false]);
    assert.deepEqual(handedOn, stays ? [] : [failure]);
  }
  // None of the three payments went through, so no fingerprint token may have been asked for.
  assert.deepEqual(asked, []);
});
