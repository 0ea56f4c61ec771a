import assert from 'node:assert/strict';
import test from 'node:test';
import { labelOf, tabOf } from './providerForm.ts';

test('every column stands on the tab where it is looked for', () => {
  const tabs = {
    callback: ['callback_status_value', 'callback_api_method'],
    balance: ['balance_check_url'],
    dispute: ['dispute_status_key', 'dispute_success_values'],
    statuscheck: ['status_check_url', 'status_method'],
    reply: ['status_value', 'remark_value', 'success_value'],
    login: ['api_key', 'api_username'],
    connect: ['api_name', 'payload'],
    other: ['status', 'balance_status'],
  };
  for (const [tab, columns] of Object.entries(tabs))
    for (const column of columns) assert.equal(tabOf(column), tab, column);
  assert.equal(labelOf('api_url'), 'Url');
  assert.equal(labelOf('status_check_url'), 'Status check url');
});
