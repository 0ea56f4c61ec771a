import assert from 'node:assert/strict';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, test } from 'node:test';
import type { Simulator } from './company.ts';
import { stand_in_page } from './html.ts';
import { start_simulators } from './main.ts';
import { json } from './visit.ts';

const folder = mkdtempSync(join(tmpdir(), 'kavro-outside-'));
after(() => rmSync(folder, { recursive: true, force: true }));

const bank =
  (name: string): Simulator =>
  (world) => {
    const links = world.kept<Record<string, string>>(name, () => ({}));
    return {
      name,
      label: name,
      calls: { update: 'update' },
      page: ({ path }) => (path === 'form' ? stand_in_page(name, '') : undefined),
      async answer({ fields, files, choice }) {
        if (fields.order) links[fields.order] = `${world.url}/${name}/form`;
        return json({ refused: choice === 'refused', size: files.photo?.size });
      },
      controls: { 'POST /pay': ({ order = '' }) => (links[order] ? json(links[order]) : undefined) },
    };
  };

const start = () => start_simulators({ folder, simulators: [bank('north'), bank('south')] });

test('a choice for one call waits for that call, and a page uses up none', async (t) => {
  const { addresses, control, stop } = await start();
  t.after(stop);
  const ask = async (path: string, body?: FormData) =>
    (await fetch(addresses.north + path, { method: 'POST', body })).json();
  await control('/next', { provider: 'north/update', outcome: 'refused' });
  assert.deepEqual(await ask('v1/apply.php'), { refused: false });
  await control('/next', { provider: 'north', outcome: 'cut-off' });
  assert.equal((await fetch(`${addresses.north}form`)).status, 200);
  const upload = new FormData();
  upload.set('photo', new File([Buffer.alloc(5_000_000, 0xff)], 'photo.jpg'));
  assert.deepEqual(await ask('v1/update.php', upload), { refused: true, size: 5_000_000 });
  await assert.rejects(ask('v1/apply.php'));
  await assert.rejects(control('/next', { provider: 'north', outcome: 'twice' }), /cannot answer like that/);
});

test('a control finds the company that knows the order, also after a restart at another address', async (t) => {
  const first = await start();
  await fetch(`${first.addresses.south}open?order=A1`);
  await first.stop();
  const { addresses, control, stop } = await start();
  t.after(stop);
  assert.equal(await control('/pay', { order: 'A1' }), `${addresses.south}form`);
  await assert.rejects(control('/pay', { order: 'A2' }), /No company knows/);
});
