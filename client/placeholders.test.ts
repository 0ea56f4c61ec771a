/*
 * Compares the page sources that contain `<PlaceholderPage` with two hand-kept records: the list
 * here and the `soon` marks of the admin menu.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { glob } from 'node:fs/promises';
import test from 'node:test';
import { adminPages } from './admin-pages.ts';
import { adminNavItems } from './shell/adminNav.ts';

// The screens that are still to be built. Whoever builds one takes it off this list.
const TO_BUILD: Record<string, string> = {};

test('every page that is not there yet is on the list', async () => {
  const found: string[] = [];
  for await (const file of glob('*/*Page.tsx', { cwd: import.meta.dirname })) {
    if (readFileSync(`${import.meta.dirname}/${file}`, 'utf8').includes('<PlaceholderPage')) found.push(file);
  }
  // A value holds page names parted by spaces: `{ shop: 'Cart Order' }` gives `shop/CartPage.tsx`
  // and `shop/OrderPage.tsx`.
  const listed = Object.entries(TO_BUILD).flatMap(([room, pages]) =>
    pages.split(' ').map((page) => `${room}/${page}Page.tsx`),
  );
  assert.deepEqual(found.sort(), listed.sort());
});

test('the console’s menu says which pages are not there yet', () => {
  for (const { to, soon } of adminNavItems) {
    const load = adminPages[to] ?? adminPages[to.replace(/[^/]+$/, ':svc')];
    // The path is read from the loader's own source text, so loaders must keep a literal,
    // single-quoted `import('…')`.
    const [, file] = /import\('(.+?)'\)/.exec(String(load))!;
    const source = readFileSync(`${import.meta.dirname}/${file}`, 'utf8');
    // Strict: an item without `soon` fails too, as undefined is not false.
    assert.equal(soon, source.includes('<PlaceholderPage'), to);
  }
});
