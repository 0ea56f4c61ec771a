/*
 * Checks what becomes of payments when the office replaces its accounts at the payment gateways.
 * Each move is done as a start does it: new keys go into local.json, and write_configured_rows
 * carries them into the settings row, where former accounts are kept in a list. Orders opened
 * before a move are then paid and settled after it. All tests share one world and its settings
 * row, so each begins from what the one before left there.
 */
import assert from 'node:assert/strict';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { paise } from '../../contract/money.ts';
import { EMPTY_ACCOUNT, GATEWAY_KEYS, GATEWAY_SECRETS } from '../../simulators/gateways/keys.ts';
import { wallet_of } from '../../test/money.ts';
import { newcomer } from '../../test/newcomer.ts';
import { top_up_helpers } from '../../test/top-ups.ts';
import { start_world, until } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { db_credentials, forget_config } from '../frame/config.ts';
import { as_request } from '../frame/request.ts';
import { razorpay_order } from '../wallet/gateways/razorpay.ts';
import { write_configured_rows } from './configured-rows.ts';

const world = await start_world();
const { retailer } = world.accounts;
const { start, pay, status } = top_up_helpers(world);

/** What names our account at each gateway. */
const KEYS = {
  razorpay: 'razorpay_keyId',
  upigateway: 'upigateway_token',
  smartupi: 'smartupi_token',
  phonepe: 'phonepe_mid',
  payu: 'payu_merchant_key',
};

/** The same of those whose token stands by itself in the configuration. */
const TOKENS = { tez: 'tez_user_token', upiqr: 'pay2new_secret' };

/** What a start does with the keys in the configuration. */
async function start_with(payment_gateways: object, tokens: object = {}): Promise<void> {
  // The file is read back and only added to: tokens from an earlier call stay unless they are
  // given again, but payment_gateways is replaced as a whole.
  const file = join(world.home, 'local.json');
  writeFileSync(
    file,
    JSON.stringify({ ...JSON.parse(readFileSync(file, 'utf8')), ...tokens, payment_gateways }),
  );
  // Has to come before the rows are written, or they would be made from the configuration loaded
  // earlier.
  forget_config();
  const connection = await connect_apart(db_credentials());
  await write_configured_rows(connection);
  await connection.end();
}

/** Moves to another account at each gateway. */
function move_to(account: string): Promise<void> {
  // Gives each name the same value, as in { razorpay_keyId: account, payu_merchant_key: account }.
  // No secrets go along, so those of the previous account under payment_gateways leave the file.
  const [keys, tokens] = [KEYS, TOKENS].map((names) =>
    Object.fromEntries(Object.values(names).map((name) => [name, account])),
  );
  return start_with(keys!, tokens);
}

test('who pays on a page that was open when the office moved to another account there gets what he paid for', async () => {
  // It was not the first account either.
  await start_with({});
  await move_to(EMPTY_ACCOUNT);
  // Empties the list of former accounts, so that it holds only what the moves from here on add.
  await world.sql.execute("UPDATE settings SET gateway_api = JSON_REMOVE(gateway_api, '$.former_accounts')");
  await start_with(GATEWAY_KEYS, GATEWAY_SECRETS);
  const orders: string[] = [];
  // Seven orders, one for each gateway in the two lists. The one for razorpay after them is
  // settled in another way, through the checkout's signature.
  for (const gateway of Object.keys({ ...KEYS, ...TOKENS })) orders.push(await start(gateway));
  const at_checkout = await start('razorpay');
  const member = await newcomer({});
  const fee = (await world.call('auth', 'activation_create', {}, member.app_token)).results.order_id;
  const before = await wallet_of(retailer);
  // Written down after its gateway's answer, and the office was quicker.
  await world.sql.execute(
    "UPDATE paymentreq SET date_time = NOW() + INTERVAL 5 SECOND WHERE status = 'process'",
  );

  // With a slip in the keys at first.
  await move_to('mistyped');
  // The account of the open orders now lies two moves back, with the mistyped one in between, so a
  // look at the latest former account alone would not find it.
  await move_to(EMPTY_ACCOUNT);
  for (const order_id of orders) {
    await pay(order_id);
    assert.equal((await status(order_id)).state, 'success', order_id);
  }
  // These two are confirmed by the payment's number and signature that the page brings back. The
  // signature was made with the former account's secret and cannot be checked with the present
  // one.
  for (const [module, action, order_id, who] of [
    ['addmoney', 'razorpay_verify', at_checkout, retailer.app_token],
    ['auth', 'activation_verify', fee, member.app_token],
  ] as const) {
    const { payment_id, signature } = await pay(order_id);
    const answer = await world.call(module, action, { order_id, payment_id, signature }, who);
    assert.equal(answer.status, true, answer.message);
  }
  // Seven orders and the one at the checkout, 500 rupees each, make 4000. The activation fee is
  // the new member's and adds nothing here.
  assert.equal(await wallet_of(retailer), before + paise(8 * 500));
});

test('whoever owns a former account writes himself no money, and nobody else a password', async () => {
  await start_with(GATEWAY_KEYS, GATEWAY_SECRETS);
  const member = await newcomer({});
  // Makes an order directly at the gateway instead of through our own calls. Whoever holds the
  // keys chooses its notes freely, so they can name any member.
  const his_order = (uid: number, notes: Record<string, string> = {}) =>
    as_request(() =>
      razorpay_order('his own', paise(1000), {
        purpose: 'activation',
        uid: String(uid),
        site: '1',
        ...notes,
      }),
    );
  const [to_himself, to_her, elsewhere] = [
    await his_order(retailer.id),
    await his_order(member.id, { via: 'page' }),
    await his_order(retailer.id, { made_by: 'another installation' }),
  ];
  const before = await wallet_of(retailer);
  const settle = async (order_id: string) => {
    await pay(order_id);
    return (await world.call('auth', 'activation_status', { order_id })).status;
  };
  // Refused even while the account is still the present one, because the notes name another
  // installation as the maker.
  assert.equal(await settle(elsewhere), false);
  await move_to(EMPTY_ACCOUNT);
  // The same account is a former one now. Both orders are paid and carry fitting notes, yet
  // neither settles an activation.
  assert.deepEqual([await settle(to_himself), await settle(to_her)], [false, false]);
  assert.equal(await wallet_of(retailer), before);
});

test('test keys are no former account: on their pages one pays with a test card', async () => {
  await start_with({ razorpay_keyId: 'rzp_test_first' });
  await start_with(GATEWAY_KEYS);
  // The move to the real keys would have put the first ones on the list, had they not been test
  // keys.
  assert.equal(await world.sql.exists("settings WHERE gateway_api LIKE '%rzp_test_first%'"), false);
});

test('the keys of a former account are forgotten after a week', async () => {
  const kept = () =>
    world.sql.fetch_value<number>(
      "SELECT JSON_LENGTH(gateway_api, '$.former_accounts') FROM settings WHERE id = 1",
    );
  // The length depends on the moves made by the tests above, so it is compared with itself later.
  // There must be two entries at least, for JSON_REPLACE leaves out paths that do not exist.
  const before = (await kept())!;
  await world.sql.execute(
    `UPDATE settings SET gateway_api = JSON_REPLACE(gateway_api,
       '$.former_accounts[0].until', CAST(NOW() - INTERVAL 8 DAY AS CHAR),
       '$.former_accounts[1].until', CAST(NOW() - INTERVAL 6 DAY AS CHAR)) WHERE id = 1`,
  );
  await world.job('tidy');
  // One entry ended 8 days ago and goes, the other 6 days ago and stays. If both or neither went,
  // the count would not settle at one less.
  await until(async () => (await kept()) === before - 1 || undefined);
});
