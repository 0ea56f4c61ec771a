/*
 * Pins down the plain text work around a provider call, without server or database:
 * parse_provider_body and text_at read an answer, state_of judges its word, and write_request
 * fills the templates. The tests share no state.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { parse_provider_body, state_of, text_at } from './answers.ts';
import type { Provider } from './providers.ts';
import { write_request } from './templates.ts';

test('answers of every kind are read as they were meant', () => {
  // A path that leads nowhere gives an empty text and no error: a null, an inherited property, a
  // character of a bare string, XML that is not closed. The long txid must keep every digit, which
  // a JavaScript number could not.
  const cases: Array<[format: string, body: string, path: string, text: string]> = [
    ['JSON', '{"data":{"txid":179826689312100001}}', 'data.txid', '179826689312100001'],
    ['JSON', '{"ok":true}', 'ok', 'TRUE'],
    ['JSON', '\uFEFF{"list":[{"status":"DONE"}]}', 'list.0.status', 'DONE'],
    ['JSON', '{"status":null}', 'status', ''],
    ['JSON', '{"data":{}}', 'data.constructor.name', ''],
    ['JSON', '"SUCCESS"', '0', ''],
    ['XML', '<?xml version="1.0"?>\n<any><status> DONE </status></any>', 'status', 'DONE'],
    ['XML', '<a><id>00012345678901234567</id></a>', 'id', '00012345678901234567'],
    ['XML', '<a><m><![CDATA[5 < 6 & so on]]></m></a>', 'm', '5 < 6 & so on'],
    ['XML', '<a><row>1</row><row>2</row></a>', 'row.1', '2'],
    ['XML', '<a><status>DONE</status>', 'status', ''],
    ['TEXT', 'status=DONE&message=all+is%20well', 'message', 'all is well'],
  ];
  for (const [format, body, path, text] of cases)
    assert.equal(text_at(parse_provider_body(format, body), path), text, body);
});

test('only words that the provider told us about end an order', () => {
  // Both lists hold an empty entry, by a trailing and by a doubled comma, and an empty word must
  // still not match it.
  const words = { success_value: 'SUCCESS, DONE,', failed_value: 'FAILED,,REFUSED' };
  for (const [word, state] of [
    [' done ', 'Success'],
    ['Refused', 'Failed'],
    ['DONE LATER', 'Pending'],
    ['', 'Pending'],
  ] as const)
    assert.equal(state_of(words, word), state, word);
});

test('a value stays one value wherever a template puts it, and the log keeps no key', () => {
  const provider: Partial<Provider> = {
    api_url: 'http://provider/{API_KEY}?n={NUMBER}&x={UNKNOWN}',
    payload: '{"n":"{NUMBER}","key":"{API_KEY}","order":{"amount":"10","n":"{NUMBER}"}}',
  };
  const template = { method: 'post', address: provider.api_url!, payload: provider.payload! };
  // The number brings a separator, quotes and a placeholder of its own; {API_KEY} inside it must
  // not be filled in turn.
  const values = { NUMBER: '1&n=2 "{API_KEY}","amount":"5000', API_KEY: 'secret' };
  const call = write_request({ ...template, headers: '{"X-Key":"{API_KEY}"}' }, values);
  const number = '1%26n%3D2%20%22%7BAPI_KEY%7D%22%2C%22amount%22%3A%225000';
  assert.equal(call?.address, `http://provider/secret?n=${number}&x={UNKNOWN}`);
  // The nested order travels as JSON text inside the body, hence the second parse below.
  const { order, ...fields } = JSON.parse(call!.body!);
  assert.deepEqual(fields, { n: values.NUMBER, key: 'secret' });
  assert.deepEqual(JSON.parse(order), { amount: '10', n: values.NUMBER });
  assert.doesNotMatch(JSON.stringify(call?.shown), /secret/);
  // A line break could begin another header, so no request is written at all.
  const broken = { ...values, NUMBER: '1\r\nX-Amount: 5000' };
  assert.equal(write_request({ ...template, headers: '{"X-Number":"{NUMBER}"}' }, broken), null);
});
