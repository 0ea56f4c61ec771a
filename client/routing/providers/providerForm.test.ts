/*
 * Checks how columns are sorted into tabs and labelled, and when a changed address counts as
 * another host.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { labelOf, leadsElsewhere, tabOf } from './providerForm.ts';

test('every column stands on the tab where it is looked for', () => {
  // Includes names that could fit several rules: 'callback_status_value' also ends like a reply
  // column, and 'balance_status' begins like a balance one but belongs to 'other'.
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

test('another host is told from a change of the same address', () => {
  const saved = { api_url: 'https://one.example/order?k={API_KEY}', status_check_url: '' };
  // Capitals and a new path keep the host. 'one.example.net' merely begins with the saved name, so
  // it differs, and '' has no host to compare.
  const edits = {
    'https://ONE.example/v2/order': false,
    'https://one.example.net/order': true,
    'http://two.example:81': true,
    '': false,
  };
  for (const [api_url, elsewhere] of Object.entries(edits))
    assert.equal(leadsElsewhere(saved, { api_url }), elsewhere, api_url);
  // Nothing was saved in this column, so a first address leads nowhere else.
  assert.equal(leadsElsewhere(saved, { status_check_url: 'https://two.example' }), false);
});
