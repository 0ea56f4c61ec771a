/*
 * Holds the docs against the running service, so that neither can change without the other. One
 * world is started for the whole file, and its database and accounts are shared by the tests. The
 * first test gathers real answers and compares the fields of the samples with them, the second
 * looks for actions the page does not name, and the third runs the documented Node.js receiver and
 * sends it callbacks.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import type { Server } from 'node:http';
import { createRequire } from 'node:module';
import type { AddressInfo } from 'node:net';
import test from 'node:test';
import { runInNewContext } from 'node:vm';
import type { PartnerService } from '../../../contract/partners.ts';
import { ACTIONS } from '../../../service/partners/endpoint.ts';
import { PARTNERS_PSA_ID, type PartnerAnswer, partner_api } from '../../../test/partner.ts';
import { start_world } from '../../../test/world.ts';
import { GROUPS } from './catalogue.ts';
import { RECEIVERS } from './code.ts';
import { samplesAt } from './samples.ts';

const world = await start_world();
const { api, order, callback } = partner_api(world);
await world.sql.execute('UPDATE plans SET uti_coupon = 1');

/** Every field of an answer by its path, a list's members taken together. */
const paths = (value: unknown, at = ''): string[] =>
  typeof value === 'object' && value !== null
    ? Object.entries(value).flatMap(([name, part]) =>
        paths(part, Array.isArray(value) ? at : `${at}.${name}`),
      )
    : [at];

const LOOK_UP = { number: '9820012345', operator: '1', vle_id: PARTNERS_PSA_ID };
/** An order of each service, and what is asked about it. */
const ORDERS: Record<PartnerService, [action: string, ...later: string[]]> = {
  recharge: ['recharge', 'dispute', 'status'],
  nsdl: ['nsdl_new', 'nsdl_incomplete', 'nsdl_status'],
  findpan: ['find_pan'],
  psa: ['psa_create', 'psa_status'],
  coupon: ['coupon_buy'],
};

test('the documented fields are enough for each action, and its samples hold only what it answers', async () => {
  const endpoints = GROUPS.flatMap((group) => group.endpoints);
  const answers: Record<string, PartnerAnswer[]> = {};
  // Sends just the documented fields, so an action that needs one the docs leave out cannot reach
  // its good answer. Answers pile up by action for the comparison below.
  async function ask(action: string, known: Record<string, unknown>) {
    const { fields } = endpoints.find((endpoint) => endpoint.action === action)!;
    const answer = await api(action, Object.fromEntries(fields.map(([name]) => [name, known[name]])));
    answers[action] = [...(answers[action] ?? []), answer];
  }
  // Each ending makes a fresh order, and the later actions then ask about that same one. A dispute
  // is asked twice: at once, and again after the order's time is set back 200 seconds, past the 3
  // minutes that the sample's message names.
  for (const [action, ...later] of Object.values(ORDERS))
    for (const ending of ['00', '91', '93']) {
      const sent = order(action, ending);
      for (const next of [action, ...later]) await ask(next, sent);
      await world.sql.execute('UPDATE recharges SET time = NOW() - INTERVAL 200 SECOND');
      if (action === 'recharge') await ask('dispute', sent);
    }
  // Actions that no order above has reached are asked once.
  for (const { action } of endpoints)
    if (!answers[action])
      await ask(action, action === 'dth_info' ? { number: '3012345678', operator: '7' } : LOOK_UP);

  for (const { action } of endpoints) {
    // At least one good answer is required first, since failures alone would prove little about
    // the fields. For a dispute the good answer is Pending.
    const real = answers[action]!;
    assert.ok(
      real.some(({ status }) => status === (action === 'dispute' ? 'Pending' : 'Success')),
      `${action}: ${real[0]?.message}`,
    );
    // The address may be empty, as fields are compared by path and not by value.
    for (const sample of samplesAt('')[action]!) {
      const alike = real.filter(({ status }) => status === sample.status);
      // Where no real answer had the sample's status, the fields of all answers to that action
      // count. The check goes one way: a real field that the sample lacks does not fail it.
      const known = paths(alike.length > 0 ? alike : real);
      assert.deepEqual(
        paths(sample).filter((path) => !known.includes(path)),
        [],
        `${action}, ${sample.status}`,
      );
    }
  }
});

test('every action stands on the page', () => {
  // An action counts as named wherever it stands as a whole word in the catalogue, be it a key, a
  // value or part of a text.
  const named = new Set(JSON.stringify(GROUPS).match(/\w+/g));
  assert.deepEqual(
    Object.keys(ACTIONS).filter((action) => !named.has(action)),
    [],
  );
});

test('the documented receiver believes a real callback, and no changed one', async (t) => {
  // Port 0 lets the system pick a free one, which is read from the server once it listens.
  const program = RECEIVERS['Node.js']
    .replace('YOUR_SECRET', world.accounts.apipartner.secret!)
    .replace('3000', "0, '127.0.0.1'");
  // The result is the value of the program's last expression. That is the server, because `listen`
  // returns it, so the sample must end with that call.
  const server: Server = runInNewContext(program, {
    require: createRequire(import.meta.url),
    Buffer,
    URLSearchParams,
  });
  t.after(() => server.close());
  await once(server, 'listening');

  const sent = order('psa_create');
  await api('psa_create', sent);
  const fields = await callback(sent.orderid);
  const { port } = server.address() as AddressInfo;
  // The last sign has 64 characters, as many as a SHA-256 in hex, but 128 bytes in UTF-8.
  // `timingSafeEqual` throws on unequal lengths, so this case shows that the receiver compares the
  // byte lengths first.
  for (const [changed, http] of [
    [{}, 200],
    [{ status: 'failed' }, 403],
    [{ sign: 'ä'.repeat(64) }, 403],
  ] as const)
    assert.equal(
      (await fetch(`http://127.0.0.1:${port}/?${new URLSearchParams({ ...fields, ...changed })}`)).status,
      http,
    );
});
