import type { Chain, PnsBalance, TestResult } from '../../../contract/messages.ts';
import { fetch_all } from '../../database/sql.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { host_of, smsch_all } from '../chain.ts';
import { smsch_cfg, smsch_store } from '../chain-settings.ts';
import { pns_address, pns_balance } from '../pns-chat.ts';
import { msg_mask, TEST_CODE } from '../redact.ts';
import { send_template } from '../templates.ts';
import { asked_chain } from './chain-form.ts';

export async function sms_chain() {
  const { off, pns } = smsch_cfg();
  const { authkey, ...account } = pns;
  // PNS Chat carries every code as "OTP", whatever it is for.
  const templates = await fetch_all<{ template_name: string }>(
    "SELECT DISTINCT template_name FROM sms_templates WHERE template_name NOT LIKE '%_OTP' ORDER BY template_name",
  );
  const chain: Chain = {
    // A gateway's row holds its key.
    items: (await smsch_all()).map(({ row: _, ...item }) => ({ ...item, off: off.includes(item.key) })),
    pns: { ...account, authkey_set: authkey !== '', host: host_of(pns_address()) },
    templates: templates.map(({ template_name }) => template_name),
  };
  return found(chain);
}

export async function sms_chain_save() {
  const admin = await confirmed();
  const settings = asked_chain();
  await smsch_store(settings);
  const { order, off, pns } = settings;
  await admin_log(admin, 'sms_chain_save', pns.authkey && 'with a new PNS key', { order, off });
  return out(true, 'Saved.');
}

export async function sms_pns_balance() {
  const { authkey } = smsch_cfg().pns;
  if (!authkey) throw new ApiException('Save the PNS auth key first.', 'CONFIG');
  if (!pns_address()) throw new ApiException('The address of PNS Chat is not set.', 'CONFIG');
  const key_tail = authkey.length > 4 ? authkey.slice(-4) : '';
  const balance: PnsBalance = { ...(await pns_balance()), key_tail, key_len: authkey.length };
  return found(balance);
}

export async function sms_test() {
  const [mobile, only] = [param('mobile'), param('only')];
  if (!/^\d{10}$/.test(mobile)) throw bad_input('Enter a 10-digit mobile number.');
  const began = performance.now();
  const { sent, tried, via, detail, calls } = await send_template('OTP', mobile, {
    OTP: TEST_CODE,
    _only: only,
  });
  const result: TestResult = {
    ok: sent,
    seconds: Math.round((performance.now() - began) / 10) / 100,
    tried,
    via,
    detail: detail || 'This channel is not in use, or the OTP template does not go by it.',
    calls,
  };
  await admin_log(await acting(), 'sms_test', msg_mask(mobile), { only, via });
  return out(
    true,
    sent ? `The test code ${TEST_CODE} was sent.` : 'No channel accepted the test code.',
    result,
  );
}

export async function msg_log() {
  const rows = await fetch_all(
    `SELECT id, created_at, channel, template, target, provider, http_code, IF(ok, '1', '0') AS ok, reply, request
     FROM api_msg_log ORDER BY id DESC LIMIT 200`,
  );
  const config = {
    sms_templates: await fetch_all(
      "SELECT id, template_name, status, send_to FROM sms_templates WHERE template_name IN ('OTP', 'REGISTER')",
    ),
    sms_apis: await fetch_all('SELECT id, api_type, method, status FROM sms_apis ORDER BY id'),
  };
  return found(rows, { config });
}
