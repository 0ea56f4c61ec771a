/*
 * Tests the server around the business modules: how requests are read, answered, limited and
 * logged, whose address and site they count for, and how a stop ends them. A module of the test's
 * own runs in the same process, so its actions can share promises and counters with the tests and
 * be held or released at a chosen moment. The limits, settings and staff rights changed here stay
 * in the one database. The last test closes the world, so nothing that needs the server can follow
 * it.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { start_world, until } from '../test/world.ts';
import { modules } from './endpoints.ts';
import { account_by_id } from './frame/account.ts';
import { ApiException, after_response, out } from './frame/answer.ts';
import { data_file } from './frame/config.ts';
import { cron_endpoint } from './frame/cron.ts';
import { endpoint } from './frame/endpoint.ts';
import { param, param_float, param_int, raw_param, require_params } from './frame/input.ts';
import { limit_reached, remove_old_limits, throttle, throttle_clear, within_limit } from './frame/limits.ts';
import { log_words } from './frame/log.ts';
import { verify_pin } from './frame/pin.ts';
import { as_request, client_ip, new_request, within } from './frame/request.ts';
import { cron_token } from './frame/secrets.ts';
import { server_host } from './frame/site.ts';
import { staff_clean_text } from './frame/staff.ts';

const world = await start_world();
const { retailer, staff, mainadmin, wluser } = world.accounts;
const address = (module: string) => `${world.url}/portal_api/${module}.php`;

// A module of the test's own stands beside the real ones.
const order: string[] = [];
/**
 * Holds the first queued message back until the test has its answer, which proves that the answer
 * did not wait for the queue.
 */
const answer_read = Promise.withResolvers<void>();
const queue_done = Promise.withResolvers<void>();
/** What the stop finds under way. */
const begun: string[] = [];
/**
 * Resolved by the endless job when it is told to end, and awaited by the slow action. So the slow
 * calls can finish only once the stop has begun.
 */
const stopping = Promise.withResolvers<void>();
let slow_messages_left = 0;
let [together, most_together] = [0, 0];
const enough = Promise.withResolvers<void>();
modules.trial = endpoint({
  echo: () => {
    require_params('need');
    const values = {
      name: param('name'),
      raw: raw_param('name'),
      list: param('list'),
      real: param_float('n'),
      whole: param_int('n'),
    };
    // The message holds a name that is replaced on its way out, also before an apostrophe, and a
    // longer word with an underscore that has to stay as it is.
    return out(true, 'Hubble says Hubble’s mobikwik_uat', values);
  },
  async queue() {
    after_response(async () => {
      await answer_read.promise;
      order.push('first');
    });
    // Stands between two others to show that a failing message does not keep the next one from
    // running.
    after_response(() => {
      throw new Error('This one fails on purpose');
    });
    after_response(() => order.push('last'));
    // Queued last, so once it has run the earlier ones are over too.
    after_response(queue_done.resolve);
    return out(true, 'OK');
  },
  broken: () => {
    throw new TypeError('secret words');
  },
  refused: () => {
    throw new ApiException('Slow down.', 'RATE_LIMIT', 429);
  },
  async slow() {
    begun.push('slow');
    await stopping.promise;
    // The pause makes the counter rise well after the answer, so a stop that did not wait for
    // queued messages would leave it too low.
    after_response(async () => {
      await sleep(100);
      slow_messages_left++;
    });
    return out(true, 'Done');
  },
  async together() {
    // The highest number is noted before the wait, while all the calls that were let in are still
    // inside.
    most_together = Math.max(most_together, ++together);
    await enough.promise;
    together--;
    return out(true, '');
  },
  site: () => out(true, server_host()),
  // A statement over a billion numbers with a hundredth of a second to run, so the database breaks
  // it off.
  long: async () =>
    out(
      true,
      '',
      await world.sql.fetch_one(
        'SET STATEMENT max_statement_time = 0.01 FOR SELECT BIT_XOR(seq) FROM seq_1_to_1000000000',
      ),
    ),
});
modules.trial_jobs = cron_endpoint([
  {
    name: 'endless',
    steps: [
      async (over) => {
        begun.push('endless');
        // Ends by the signal alone. Without it this step, and the slow calls that wait for it,
        // would hang.
        await once(over, 'abort');
        stopping.resolve();
        return { endless: 'ended' };
      },
    ],
  },
]);

test('a pre-flight request is answered at once, whatever it asks', async () => {
  const answer = await fetch(address('wallet'), { method: 'OPTIONS' });
  assert.equal(answer.status, 204);
  assert.equal(
    answer.headers.get('access-control-allow-headers'),
    'Authorization, Content-Type, X-App-Token',
  );
  assert.equal(answer.headers.get('x-frame-options'), 'DENY');
  assert.equal(await answer.text(), '');
});

test('of one account ten calls are answered at a time; further ones wait, and nobody waits for them', async () => {
  const calls = Array.from({ length: 40 }, () => world.call('trial', 'together', {}, retailer));
  // Ten calls are now inside and none can leave, so the balance below is answered while the other
  // thirty still wait.
  await until(async () => together >= 10 || undefined);
  assert.equal((await world.call('wallet', 'balance', {}, mainadmin)).status, true);
  enough.resolve();
  for (const { http } of await Promise.all(calls)) assert.equal(http, 200);
  // The thirty went in after the release, and even then there were never more than ten at once.
  assert.equal(most_together, 10);
});

test('only a module’s own actions exist', async () => {
  // Names such as constructor exist on every plain object, so a simple look-up by name would find
  // something to call.
  for (const action of ['', 'nothing', 'constructor', '__proto__', 'hasOwnProperty', 'Wallet-History'])
    assert.deepEqual(await world.call('wallet', action), {
      status: false,
      message: 'Unknown action',
      results: null,
      code: 'BAD_ACTION',
      http: 400,
    });
  const closed = { nothing: 404, 'lib/config': 403, 'lib/tez': 404, 'lib/resend': 404, 'lib/hubrech': 404 };
  for (const [file, http] of Object.entries(closed))
    assert.equal((await fetch(address(file))).status, http, file);
});

test('the body wins over the address, and texts lose their markup', async () => {
  // The content type is no proper media type on purpose: the body has to be read as JSON all the
  // same.
  const ask = (query: string, body: object) =>
    fetch(`${address('trial')}?${query}`, {
      method: 'POST',
      headers: { 'content-type': 'json' },
      body: JSON.stringify({ action: 'echo', ...body }),
    }).then((answer) => answer.json());
  // The name in the body wins over the one in the address. The list is no text and comes out
  // empty, and 12.7 is cut to 12 as a whole number.
  const good = await ask('need=?&name=address', { name: '<b>Asha</b> ', list: [1], n: '12.7' });
  assert.equal(good.message, 'the service says the service’s mobikwik_uat');
  assert.deepEqual(good.results, { name: 'Asha', raw: '<b>Asha</b> ', list: '', real: 12.7, whole: 12 });
  // An empty value counts as missing, while the question mark above was enough.
  assert.deepEqual(await ask('need=', {}), {
    status: false,
    message: 'Missing parameter: need',
    results: null,
    code: 'MISSING_PARAM',
  });
});

test('a long text that is no markup, no number and no address holds up nobody', async () => {
  // At this length a pattern that starts again at each character would need some 90 billion steps.
  const size = 300_000;
  const before = process.cpuUsage();
  const fields = { need: 1, name: '<'.repeat(size), n: `${'1'.repeat(size)}x` };
  const { results } = await world.call('trial', 'echo', fields);
  assert.deepEqual([results.name.length, results.real], [size, 0]);
  staff_clean_text('a'.repeat(size));
  // Measured in microseconds, so five seconds at most. It is processor time, which waiting does
  // not add to.
  assert.ok(process.cpuUsage(before).user < 5_000_000);
});

test('a transaction that fails takes its own messages with it, and nobody else’s', async () => {
  const sent: string[] = [];
  await as_request(async () => {
    const other = Promise.withResolvers<void>();
    // The first transaction stays open while the second begins and ends in the same request, so
    // both have queued a message before the first one fails.
    const failing = world.sql.atomic(async () => {
      after_response(() => sent.push('undone'));
      await other.promise;
      throw new Error('This one fails on purpose');
    });
    await world.sql.atomic(async () => after_response(() => sent.push('done')));
    other.resolve();
    await assert.rejects(failing);
  });
  assert.deepEqual(sent, ['done']);
});

test('failures become answers and tell nothing of their inside', async () => {
  const broken = await world.call('trial', 'broken');
  // The thrown words appear nowhere in the answer, only the general sentence.
  assert.deepEqual(
    [broken.http, broken.code, broken.message],
    [500, 'SERVER_ERROR', 'Server error. Please try again.'],
  );
  const refused = await world.call('trial', 'refused');
  assert.deepEqual([refused.http, refused.code, refused.results], [429, 'RATE_LIMIT', null]);
});

test('who asks for too much reads what he can do about it', async () => {
  const { message, code } = await world.call('trial', 'long');
  assert.deepEqual([message, code], ['That takes too long to find. Please choose fewer days.', 'BUSY']);
});

test('the log names who sent a statement that failed, and none of its values', async () => {
  const error = await world.sql.execute('DELETE FROM plans WHERE nothing = ?', ['hush']).catch((why) => why);
  // The place in the log is this test's own line and not one inside the database code, and the
  // bound value is left out.
  assert.match(log_words(error), /^SqlError: .*'nothing'.* @ service\/server\.test\.ts:\d+$/);
  assert.doesNotMatch(log_words(error), /hush/);
});

test('the log says why a name with two addresses could not be reached', async () => {
  // An AggregateError can have an empty message, so the code on it is all that explains the
  // failure.
  const nobody = Object.assign(new AggregateError([]), { code: 'ECONNREFUSED' });
  assert.match(log_words(new TypeError('fetch failed', { cause: nobody })), /fetch failed \(ECONNREFUSED\)/);
});

test('queued work runs after the answer, in order, past a failure', async () => {
  await world.call('trial', 'queue');
  // The call has been answered, yet nothing has run, because the first message still waits for the
  // next line.
  assert.deepEqual(order, []);
  answer_read.resolve();
  await queue_done.promise;
  assert.deepEqual(order, ['first', 'last']);
});

test('thirty wrong PINs at once are counted as five, and the right one among them comes too late', async () => {
  const account = (await as_request(() => account_by_id(retailer.id)))!;
  // Has to differ from the real PIN, whatever that is.
  const wrong = retailer.t_pin === '0000' ? '1111' : '0000';
  // The right PIN comes last, when the five tries are used up.
  const guesses = [...Array.from({ length: 30 }, () => wrong), retailer.t_pin];
  const tries = await Promise.allSettled(
    guesses.map((guess) => as_request(() => verify_pin(account, guess))),
  );
  const codes = tries.map((one) => one.status === 'rejected' && one.reason.errorCode);
  assert.equal(codes.filter((code) => code === 'BAD_PIN').length, 5);
  // Five and 26 make all 31 guesses, so the right one was refused as well.
  assert.equal(codes.filter((code) => code === 'RATE_LIMIT').length, 26);
  const right = () => as_request(() => verify_pin(account, retailer.t_pin));
  await assert.rejects(right, { errorCode: 'RATE_LIMIT' });
  // With the counter gone the same PIN passes, so only the limit had stood in its way.
  await throttle_clear(`pin:${retailer.id}`);
  await right();
});

test('a limit’s window starts anew when it is over, and old ones are cleared away', async () => {
  // Each key allows one use and has now had it.
  for (const key of ['over', 'unused', 'long']) await throttle(key, 1, 60);
  await assert.rejects(throttle('over', 1, 60), { errorCode: 'RATE_LIMIT' });
  // Keys are stored as hashes, so the statement hashes the name too. Two windows are made to end
  // and the third keeps running.
  await world.sql.execute(
    "UPDATE api_throttle SET reset_at = NOW() - INTERVAL 1 SECOND WHERE k <> SHA2('long', 256)",
  );
  // Gives this key a new window, so the clearing below has only the unused one to remove.
  await throttle('over', 1, 60);

  await remove_old_limits();
  assert.equal(await world.sql.fetch_value('SELECT COUNT(*) FROM api_throttle WHERE reset_at < NOW()'), 0);
  // The running window has outlived the clearing and still refuses.
  await assert.rejects(throttle('long', 1, 60), { errorCode: 'RATE_LIMIT' });
});

test('whoever meets a limit reads how long it can last', async () => {
  for (const [seconds, words] of [
    [60, 'a minute'],
    [600, '10 minutes'],
    [3600, 'an hour'],
    [86_400, 'a day'],
  ] as const) {
    await throttle(`window ${seconds}`, 1, seconds);
    // The limit is one use, so the second call is refused. The length of the window is part of the
    // key to keep the four cases apart.
    await assert.rejects(throttle(`window ${seconds}`, 1, seconds), {
      message: `Too many attempts. Please wait up to ${words} and try again.`,
    });
  }
});

test('a limit can answer instead of refusing, and looking at it counts nothing', async () => {
  const seen = [];
  for (const _ of [1, 2, 3])
    seen.push([await limit_reached('budget', 2), await within_limit('budget', 2, 60)]);
  // With a limit of two, each look comes before a use: the third look finds it reached and the
  // third use is denied. If looking counted, that would happen sooner.
  assert.equal(seen.join(' '), 'false,true false,true true,false');
  await world.sql.execute(
    "UPDATE api_throttle SET reset_at = NOW() - INTERVAL 1 SECOND WHERE k = SHA2('budget', 256)",
  );
  // The row with its count is still there, but its window is over and it no longer counts.
  assert.equal(await limit_reached('budget', 2), false);
});

test('the scheduler’s key is made once, and one that the operator wrote himself stays', async () => {
  const made = await as_request(() => cron_token(true));
  assert.match(made, /^[0-9a-f]{40}$/);
  assert.equal(await as_request(() => cron_token()), made);
  // The line break at the end must not become part of the key. Asking for a key to be made leaves
  // an existing one alone.
  writeFileSync(data_file('cron_token.txt'), 'every-five-minutes\n');
  assert.equal(await as_request(() => cron_token(true)), 'every-five-minutes');
});

test('an active white-label domain is served as that site, any other as the main one', async () => {
  const served_as = async (host: string) => {
    // The host is all that this request has, so the site follows from it alone.
    const of = new_request({ headers: { host } });
    const { switch_site } = await import('./frame/site.ts');
    return within(of, async () => {
      await switch_site();
      return server_host();
    });
  };
  // Capitals, the leading www and the port make no difference to which site is found.
  assert.equal(await served_as('WWW.shop.localhost:8080'), 'shop.localhost');
  assert.equal(await served_as('elsewhere.example'), 'localhost');
  await world.sql.execute("UPDATE settings SET status = 'inactive' WHERE weburl = 'shop.localhost'");
  assert.equal(await served_as('shop.localhost'), 'localhost');
  // Puts the site back, written with a capital, before the next call is made.
  await world.sql.execute("UPDATE settings SET status = 'Active' WHERE weburl = 'shop.localhost'");
  const elsewhere = await world.call('wallet', 'balance', {}, wluser);
  assert.deepEqual([elsewhere.http, elsewhere.message], [401, 'Invalid credentials.']);
});

test('forwarded addresses are believed from known front servers only', () => {
  const seen = (remote: string, forwarded: string, front_servers: string[]) => {
    const of = new_request({
      remote,
      headers: { 'x-forwarded-for': forwarded, 'cf-connecting-ip': '9.9.9.9' },
    });
    of.deployment = { ...of.deployment, front_servers };
    return within(of, client_ip);
  };
  // Without known front servers both headers are ignored. The IPv4 address is taken out of its
  // IPv6 form.
  assert.equal(seen('::ffff:1.2.3.4', '8.8.8.8', []), '1.2.3.4');
  assert.equal(seen('10.0.0.7', '6.6.6.6, 8.8.8.8, 10.0.0.9', ['10.0.0.0/24']), '8.8.8.8');
  for (const [added, caller] of [
    ['8.8.8.8:4711', '8.8.8.8'],
    ['[2001:db8::8]:4711', '2001:db8::8'],
    ['unknown', '10.0.0.7'],
  ])
    assert.equal(seen('10.0.0.7', `6.6.6.6, ${added}`, ['10.0.0.7']), caller);
});

test('the log names a front server that site.json forgets, and no stranger who pretends to be one', (t) => {
  const { mock } = t.mock.method(console, 'error', () => {});
  // The public address is a stranger and stays out of the log. The private one comes twice and is
  // named once.
  for (const remote of ['198.51.100.9', '10.0.0.77', '10.0.0.77'])
    within(new_request({ remote, headers: { 'x-forwarded-for': '8.8.8.8' } }), client_ip);
  assert.equal(mock.callCount(), 1);
  assert.match(mock.calls[0]!.arguments[0], /All visitors by 10\.0\.0\.77 count as one/);
});

test('staff do what they may, and see no money and no identity numbers', async () => {
  const rights = (perms: string[]) =>
    world.sql.execute('UPDATE staff_perms SET perms = ? WHERE user_id = ?', [
      JSON.stringify(perms),
      staff.id,
    ]);
  await rights(['view_users']);
  const denied = await world.call('admin', 'wallet_adjust', {}, staff);
  assert.deepEqual([denied.http, denied.message], [403, 'You do not have permission for this.']);
  const log = await world.call('admin', 'audit_log', {}, mainadmin);
  // The refused action is the newest entry of the log, with its name as the detail.
  assert.deepEqual([log.results[0].action, log.results[0].detail], ['staff_denied', 'wallet_adjust']);
  assert.equal((await world.call('wallet', 'balance', {}, staff)).code, 'FORBIDDEN');
  assert.deepEqual((await world.call('admin', 'staff_me', {}, staff)).results.perms, ['view_users']);

  const { staff_answer } = await import('./frame/staff-mask.ts');
  const seen = staff_answer(
    'users',
    false,
  )({
    results: [
      {
        name: 'Asha',
        Balance: '5.00',
        note: '123456789012',
        deep: { uid: 123456789012, pan_no: 'ABCDE1234F' },
      },
    ],
    total_amount: 5,
    sum: { profit: 1, count: 2 },
  });
  // Money is dropped by field name, whatever its capitals and however deep, while the count stays.
  // Identity numbers keep their last four characters, also in a free note, and a number becomes a
  // text by it.
  assert.deepEqual(seen, {
    results: [{ name: 'Asha', note: 'XXXXXXXX9012', deep: { uid: 'XXXXXXXX9012', pan_no: 'XXXXXX234F' } }],
    sum: { count: 2 },
  });
});

test('a stop waits for work under way and its queued messages, also when the client has hung up, and ends long jobs', async () => {
  // Somebody who never sends the rest of his request does not hold it up.
  const half = connect(Number(new URL(world.url).port), 'localhost').on('error', () => {});
  await once(half, 'connect');
  half.write('POST /portal_api/trial.php HTTP/1.1\r\nHost: localhost\r\nContent-Length: 9\r\n\r\nhalf');
  const hung_up = new AbortController();
  const lost = fetch(`${address('trial')}?action=slow`, { signal: hung_up.signal });
  const slow = world.call('trial', 'slow');
  const jobs = world.call('trial_jobs', '', { token: await as_request(() => cron_token(true)) });
  // Two slow calls and the endless job have to be inside before the stop, or it would have nothing
  // to wait for.
  await until(async () => begun.length >= 3 || undefined);
  hung_up.abort();
  await assert.rejects(lost);
  // The stop ends the job, the job releases the slow calls, and their messages still run before
  // this resolves.
  await world.close();
  assert.equal((await slow).message, 'Done');
  // Both calls count, also the one whose client had gone.
  assert.equal(slow_messages_left, 2);
  assert.deepEqual((await jobs).results, { endless: 'ended' });
});
