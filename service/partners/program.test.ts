// A partner's program as its programmer writes it from the documentation page alone. It keeps its own books, and in the
// end they say the same as ours.

import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { before_late_answers } from '../../test/late.ts';
import { partner_api } from '../../test/partner.ts';
import { start_world, until } from '../../test/world.ts';

const world = await start_world();
const { execute, fetch_value } = world.sql;
const { api, order, callbacks, our_id } = partner_api(world);
// The providers say nothing by themselves here.
for (const provider of ['one', 'two']) await world.control('/settings', { provider, after: 3600 });
await execute('UPDATE plans SET uti_coupon = 1 WHERE uti_coupon > 0');

const HTTPS = { 'x-forwarded-proto': 'https' };

type Answer = Awaited<ReturnType<typeof api>>;
type State = 'success' | 'failed' | 'waits';
type Sale = { action: string; fields: ReturnType<typeof order>; state: State; url?: string };

/** The page: Success is delivered, Failed is refunded, Pending waits for a callback. An application's Success is its link. */
function note(sale: Sale, { status, url, code }: Answer): void {
  assert.equal(code, undefined, 'nothing here is refused');
  if (url) sale.url = url;
  sale.state = status === 'Pending' || url ? 'waits' : status === 'Success' ? 'success' : 'failed';
}

/** Takes the word of the callbacks that came, each of which must be the only one. */
async function hear(sales: Sale[]): Promise<void> {
  for (const sale of sales) {
    const heard = await callbacks(sale.fields.orderid);
    assert.ok(heard.length <= 1, `${sale.action} is called back ${heard.length} times`);
    const status = heard[0]?.searchParams.get('status') as State | undefined;
    if (status) sale.state = status;
  }
}

const ROWS = {
  recharge: 'recharges',
  nsdl_new: 'ekycpancard',
  find_pan: 'findpan',
  coupon_buy: 'couponreq',
  psa_create: 'partner_psa',
};

const in_our_books = async ({ action, fields }: Sale): Promise<State | undefined> => {
  const table = ROWS[action as keyof typeof ROWS];
  const id = await our_id(fields.orderid);
  const status = await fetch_value<string>(`SELECT status FROM ${table} WHERE order_id = ?`, [id]);
  if (!status) return undefined;
  return (
    ({ success: 'success', pending: 'waits' } as Record<string, State>)[status.toLowerCase()] ?? 'failed'
  );
};

test('a program that loses answers, repeats, waits and disputes ends with our states', async () => {
  const sales = Object.keys(ROWS).flatMap((action) =>
    ['97', '93', '94', '91', '00'].map((ending): Sale => {
      return { action, fields: order(action, ending), state: 'waits' };
    }),
  );
  const late = sales.filter((_, at) => at % 5 === 0);
  const lost = await before_late_answers(async () => {
    // The connection breaks while the provider still thinks: the program never reads these answers.
    const answers = late.map(({ action, fields }) => api(action, fields));
    for (const sale of late) await until(async () => (await in_our_books(sale)) ?? undefined);
    for (const sale of late) note(sale, await api(sale.action, sale.fields));
    return { answers };
  });
  assert.ok(late.every(({ state }) => state === 'waits'));
  await Promise.all(lost.answers);
  // As the repeats told it to.
  for (const sale of late) note(sale, await api('status', sale.fields));

  for (const sale of sales) if (!late.includes(sale)) note(sale, await api(sale.action, sale.fields));
  for (const sale of sales) {
    if (sale.state !== 'waits' || sale.action !== 'nsdl_new') continue;
    // Nobody has given the customer his link yet, when the answer that held it is lost.
    if (!sale.url) note(sale, await api('status', sale.fields));
    const opened = await fetch(sale.url!, { headers: HTTPS, redirect: 'manual' });
    const page = opened.headers.get('location')!;
    await fetch(page, { method: 'POST', body: 'result=success', redirect: 'manual' });
  }
  // Half an hour later.
  for (const [table, column] of [
    ['recharges', 'time'],
    ['ekycpancard', 'date_time'],
    ['couponreq', 'date_time'],
  ])
    await execute(`UPDATE ${table} SET ${column} = NOW() - INTERVAL 2000 SECOND`);
  for (let run = 0; run < 8; run++) await world.job('all');
  // A callback may still be on its way.
  for (let second = 0; second < 10; second++) {
    await hear(sales);
    if (sales.every(({ state }) => state !== 'waits')) break;
    await sleep(1000);
  }
  const told = sales.map(({ action, fields, state }) => `${action} ${fields.orderid}: ${state}`);
  const ours = await Promise.all(
    sales.map(async (sale) => `${sale.action} ${sale.fields.orderid}: ${await in_our_books(sale)}`),
  );
  assert.deepEqual(told, ours);

  const [sold] = sales.filter(({ action, state }) => action === 'recharge' && state === 'success');
  assert.equal((await api('dispute', sold!.fields)).status, 'Pending');
  assert.equal((await api('status', sold!.fields)).dispute, 'Yes');
});
