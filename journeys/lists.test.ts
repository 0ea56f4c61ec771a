import assert from 'node:assert/strict';
import test from 'node:test';
import { openApp, person } from './app.ts';
import { openSite } from './site.ts';

const site = await openSite();

test('a list shows twenty more rows at a time and begins anew with other rows', async () => {
  for (const width of [360, 1280]) {
    const { page, troubles } = await openApp(site, person('retailer'), {}, { width });
    await page.goto('/#/kit');
    const list = page.getByRole('region', { name: 'A list of records' });
    const next = list.getByRole('button', { name: /^Next/ });
    const shown = async () => [
      await list.getByRole('button', { name: 'Share receipt' }).count(),
      (await next.count()) ? await next.innerText() : '',
    ];

    await list.getByText('45 records').waitFor();
    assert.deepEqual(await shown(), [20, 'Next 20 (25 left)']);
    await next.click();
    assert.deepEqual(await shown(), [40, 'Next 5 (5 left)']);
    await next.click();
    assert.deepEqual(await shown(), [45, '']);

    await list.getByRole('button', { name: 'success' }).click();
    await list.getByText('27 records').waitFor();
    assert.deepEqual(await shown(), [20, 'Next 7 (7 left)']);
    await list.getByRole('button', { name: 'refunded' }).click();
    await list.getByText('No records found').waitFor();
    assert.deepEqual(troubles, []);
  }
});
