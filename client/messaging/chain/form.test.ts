/*
 * Checks the two conversions in `form.ts` against each other and against untidy input. The first
 * test sends a chain through `formOf` and `settingsOf` and expects the same settings back; the
 * second overrides parts of that form with half-typed text.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Chain } from '../../../contract/messages.ts';
import { formOf, NO_IDS, settingsOf } from './form.ts';

const channel = { label: '', kind: 'TEXT', enabled: true, note: '', off: false } as const;
const maps = {
  sms_map: { OTP: { sid: '1', params: { otp: 'OTP', name: 'NAME' } } },
  wa_map: { REGISTER: { wid: '2', body: ['USER', 'PASS'], button: '' } },
};
const rule = { key: 'status', value: 'ok' };
/**
 * One channel has a rule and one is off, and the two maps name different types, so both the filled
 * and the missing side of each lookup are covered.
 */
const chain: Chain = {
  items: [
    { ...channel, key: 'row:1', judge: rule },
    { ...channel, key: 'pns_wa', off: true },
  ],
  pns: { sender: 'KAVRO', pe_id: '7', authkey_set: true, host: '', ...maps },
  templates: [],
};

test('a form that nobody touched saves what it loaded', () => {
  assert.deepEqual(settingsOf(formOf(chain)), {
    order: ['row:1', 'pns_wa'],
    off: ['pns_wa'],
    judge: { 'row:1': rule },
    pns: { authkey: '', sender: 'KAVRO', pe_id: '7', ...maps },
  });
});

test('half pairs, entries without an id and rules without a field are left out', () => {
  const { judge, pns } = settingsOf({
    ...formOf(chain),
    judge: { 'row:1': { key: ' ', value: 'ok' } },
    ids: {
      OTP: { ...NO_IDS, sid: '1', params: ' otp = OTP=x, name, =KEY', body: 'OTP' },
      REGISTER: { ...NO_IDS, wid: '2', body: 'USER, ,', button: ' PASS ' },
    },
  });
  // "otp = OTP=x" keeps its first two parts, while "name" and "=KEY" each lack a half. OTP has a
  // body but no `wid`, so it gets no WhatsApp entry.
  assert.deepEqual(
    [judge, pns.sms_map, pns.wa_map],
    [
      {},
      { OTP: { sid: '1', params: { otp: 'OTP' } } },
      { REGISTER: { wid: '2', body: ['USER'], button: 'PASS' } },
    ],
  );
});
