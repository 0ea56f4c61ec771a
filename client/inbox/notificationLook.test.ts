/*
 * Pins down how messages are dressed and how their times are worded. Both tests run through tables
 * of cases, and the ages get a fixed `now`, so the results don't depend on the day of the run.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { dayLabel, relativeTime } from './ages.ts';
import { notificationLook } from './notificationLook.ts';

const GREEN = '#16a34a';

test('a message is recognised by its link or its words', () => {
  type Given = Partial<Parameters<typeof notificationLook>[0]>;
  // `color` is compared only where a case names it, whereas a `badge` or `logo` left out means
  // that there must be none. The case of kind "constructor" makes sure that a name every object
  // inherits is treated as an unknown kind.
  const cases: Array<[Given, { tag: string; cta: string; color?: string; badge?: string; logo?: string }]> = [
    [
      { kind: 'recharge', title: 'Recharge failed', body: '₹299.00 recharge of 98765 (Jio) failed.' },
      {
        tag: 'Recharge',
        cta: 'View history',
        color: '#dc2626',
        badge: '#dc2626',
        logo: '/operators/jio.png',
      },
    ],
    [
      { kind: 'recharge', title: 'Recharge in process', body: '₹450.00 recharge of 30 (Airtel Dth) is…' },
      { tag: 'Recharge', cta: 'View history', badge: '#f59e0b', logo: '/operators/airtel%20dth.png' },
    ],
    [
      { kind: 'recharge', title: 'Bill payment failed', body: '₹450.00 bill payment of 51 (City Power)…' },
      { tag: 'Bill payment', cta: 'View history', badge: '#dc2626' },
    ],
    [
      {
        kind: 'money',
        title: 'Payment successful',
        body: '₹50.00 debited for electricity bill. Wallet balance ₹5.00.',
        link: '/user/reports',
      },
      { tag: 'Electricity', cta: 'View history', badge: GREEN },
    ],
    [
      { kind: 'money', title: 'Money added to wallet', body: '₹5.00 credited (UTI token).' },
      { tag: 'Wallet', cta: 'Open wallet', color: GREEN },
    ],
    [
      { kind: 'offer', title: 'Cheaper today', body: '', link: '/user/tokens' },
      { tag: 'UTI Tokens', cta: 'Open UTI Tokens', badge: '#f59e0b' },
    ],
    [
      { kind: 'alert', title: 'Please sign in again', body: 'Your bank account…', link: '/user/profile' },
      { tag: 'Alert', cta: 'Open' },
    ],
    [
      { kind: 'offer', title: 'Happy Diwali', body: 'from all of us' },
      { tag: 'Offer', cta: '' },
    ],
    [
      { kind: 'constructor', title: 'Hello', link: 'https://x' },
      { tag: 'Update', cta: 'Open' },
    ],
  ];
  for (const [given, expected] of cases) {
    // Fills in what a case leaves out, so each one lists only the fields that matter to it.
    const look = notificationLook({ kind: 'info', title: '', body: '', link: '', ...given });
    // The expected values are spread last and replace the undefined ones; a plain `expected` would
    // lack those keys, and the strict comparison tells a missing key from an undefined one.
    assert.deepEqual(
      {
        tag: look.tag,
        cta: look.cta,
        color: expected.color && look.color,
        badge: look.badge?.color,
        logo: look.logo,
      },
      { color: undefined, badge: undefined, logo: undefined, ...expected },
      given.title,
    );
  }
});

test("ages and days are India's, wherever they are read", () => {
  // Half past midnight in India is still 19:00 on 4 January in UTC, so days counted in UTC would
  // fail here.
  const now = Date.parse('2026-01-05T00:30:00+05:30');
  // The first two stamps are 59 and 61 seconds old, either side of the first limit. The third is
  // only 3 hours and 10 minutes old, yet belongs to yesterday. `\s` allows for the special space
  // that some versions of the locale data put before "pm".
  const cases: Array<[stamp: string, age: RegExp, day: string]> = [
    ['2026-01-05 00:29:01', /^Just now$/, 'Today'],
    ['2026-01-05 00:28:59', /^1 min ago$/, 'Today'],
    ['2026-01-04 21:20:00', /^3 hr ago$/, 'Yesterday'],
    ['2026-01-01 15:04:00', /^01 Jan, 3:04\spm$/, '01 Jan'],
    ['2025-01-01 15:04:00', /^01 Jan/, '01 Jan 2025'],
    ['soon', /^soon$/, 'Earlier'],
  ];
  for (const [stamp, age, day] of cases) {
    assert.match(relativeTime(stamp, now), age);
    assert.equal(dayLabel(stamp, now), day);
  }
});
