/*
 * Checks `linkRoad` by itself, without a click or a document: each row gives an address, its two
 * flags and the road it must take.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { linkRoad } from './links.ts';

test('the phone app sends each link where it can be followed', () => {
  const site = 'https://kavro.example';
  const roads: [href: string, download: boolean, outward: boolean, road: string][] = [
    [`${site}/media/form.pdf`, true, false, 'save'],
    ['blob:https://kavro.example/1', true, false, 'save'],
    ['data:text/plain,x', true, true, 'save'],
    ['https://bank.example/pay', false, true, 'browser'],
    ['https://bank.example/pay', false, false, 'page'],
    [`${site}/terms.html`, false, true, 'page'],
    ['UPI://pay?pa=shop@bank', false, true, 'app'],
    ['tel:+919876543210', true, false, 'app'],
    ['#/user/wallet', false, false, 'page'],
  ];
  for (const [written, download, outward, road] of roads) {
    // A link's `href` comes resolved from the browser, so `#/user/wallet` becomes an address of
    // the site here too, while `written` stays as it was.
    const { href } = new URL(written, `${site}/`);
    assert.equal(linkRoad({ href, written, download, outward }, site), road, written);
  }
});
