/*
 * Drives the partner actions over HTTP and checks their answers from the outside: against the
 * wallet, with malformed fields, and while a provider is slow. The second test walks the real
 * action table, so a new action is covered as soon as it is added there.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { paise } from '../../contract/money.ts';
import { partner_api } from '../../test/partner.ts';
import { start_world } from '../../test/world.ts';
import { ACTIONS } from './endpoint.ts';

const world = await start_world();
const { api, order } = partner_api(world);

/** Whose number ends so: sold, asked about later, and refused by the provider. "none" is refused by us. */
const ENDINGS = { '00': 'Success', '93': 'Pending', '91': 'Failed', none: 'Failed' };

test('each first answer says of his money what his wallet says', async () => {
  // Compares in paise, which spares the sums any rounding of decimals.
  const wallet = async () => paise((await api('balance')).balance);
  for (const action of ['recharge', 'nsdl_new', 'find_pan', 'psa_create', 'coupon_buy'])
    for (const [ending, word] of Object.entries(ENDINGS)) {
      const before = await wallet();
      // With nothing but an id the required fields are missing, so our own checks refuse it before
      // any provider is asked.
      const fields = ending === 'none' ? { orderid: 'HIS-NOTHING' } : order(action, ending);
      const { status, code, debited, balance, ...said } = await api(action, fields);
      const after = await wallet();
      const answer = `${action} ${ending}: ${status} ${said.message}`;
      // The link to an application is ready at once.
      assert.equal(status, action === 'nsdl_new' && word === 'Pending' ? 'Success' : word, answer);
      // A code marks a refusal of ours. An order that the provider turned down is Failed without
      // one.
      assert.equal(Boolean(code), ending === 'none', answer);
      // A pending order has been debited just like a sold one; only Failed may leave the wallet as
      // it was.
      assert.equal(before > after, status !== 'Failed', answer);
      if (balance) assert.equal(paise(balance), after, answer);
      if (debited && status !== 'Failed') assert.equal(paise(debited), before - after, answer);
    }
});

/**
 * A nested list, 70,000 characters, 23 digits, text with a NUL and half a surrogate pair, and a
 * day that does not exist.
 */
const WRONG = [[[1]], 'long '.repeat(14_000), '9'.repeat(23), 'a\0ß🙂\ud83d', '2026-02-31'];
const OF_QUESTIONS = {
  number: '9820012345',
  operator: '1',
  type: '',
  vle_id: '',
  vle_mob: '',
  from_date: '',
};

test('no field of the wrong shape breaks an action, or leaves an order in doubt', async () => {
  const broken: string[] = [];
  for (const action of Object.keys(ACTIONS)) {
    // Made anew for each request, since a repeated order id would be answered as a replay and test
    // nothing.
    const good = () => ({ ...OF_QUESTIONS, ...order(action) });
    const orders = Object.keys(order(action)).length > 1;
    for (const name of Object.keys(orders ? order(action) : good()))
      for (const wrong of WRONG) {
        // The loop sends far more than the limits allow, and a 429 would be taken for a break.
        await world.sql.execute('DELETE FROM api_throttle');
        const { http, status, message } = await api(action, { ...good(), [name]: wrong });
        // Failed with HTTP 200 is the proper refusal of a bad field. Pending would mean that an
        // order was begun with it.
        if (http !== 200 || status === 'Pending') broken.push(`${action} ${name}: ${message}`);
      }
  }
  assert.deepEqual(broken, []);
});

test('a partner opens his app while his program waits for a slow provider', async () => {
  const { apipartner } = world.accounts;
  const slow = Array.from({ length: 45 }, () => api('recharge', order('recharge', '97')));
  // Gives the 45 recharges time to get as far as the slow provider before the app asks.
  await sleep(2000);
  assert.equal((await world.call('wallet', 'balance', {}, apipartner)).http, 200);
  await Promise.all(slow);
});
