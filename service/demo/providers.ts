/*
 * Fills the gateway tables of a demo database: two simulated recharge providers with their
 * operator codes and routes, some single services and two message gateways, all addressed under
 * the simulators' base address. Both exports write through the connection they are given. The
 * route update joins the code rows, and those are selected from `operator_code`, so the operators
 * must exist first and the stages of `make_providers` must keep their order. `make_services` does
 * not depend on the providers.
 */
import type { Connection } from 'mariadb';
import { insert } from './rows.ts';

/** The providers' numbers, which also stand in their callback addresses. */
export const SIMULATED_PROVIDERS = { one: 1, two: 2 } as const;

/** What each provider calls our operators, in the order of their ids from 1 to 12. */
const CODES = {
  one: ['AT', 'VI', 'VF', 'RJ', 'BT', 'BS', 'ATD', 'DTV', 'SUN', 'TSK', 'VDC', 'GPC'],
  two: ['201', '202', '203', '204', '205', '206', '207', '208', '209', '210', '211', '212'],
};

/**
 * Shared by both providers but written out differently: `query` makes
 * `key={API_KEY}&number={NUMBER}` and so on for the first, `JSON.stringify` a body for the second.
 * Renaming a field here changes both requests.
 */
const ORDER = {
  key: '{API_KEY}',
  number: '{NUMBER}',
  amount: '{AMOUNT}',
  operator: '{PROVIDER_CODE}',
  order: '{ORDER_ID}',
};
const QUESTION = { key: '{API_KEY}', number: '{NUMBER}', order: '{ORDER_ID}', txid: '{TXID}' };
const COMPLAINT = { ...QUESTION, message: '{DISPUTE_MESSAGE}' };

/** Placeholders stay readable; what replaces them is put in as it is. */
const query = (fields: Record<string, string>) =>
  Object.entries(fields)
    .map(([name, value]) => `${name}=${value}`)
    .join('&');

/**
 * Spread before a provider's own fields, so a row can replace any of these. What differs between
 * the two belongs in the rows below.
 */
const BOTH = {
  api_type: 'recharge',
  status: '1',
  api_key: 'demo',
  status_value: 'status',
  operator_id_value: 'opid',
  apiref_id_value: 'txid',
  remark_value: 'message',
  success_value: 'SUCCESS',
  failed_value: 'FAILED',
  dispute_status_key: 'status',
  dispute_success_values: 'SUCCESS',
  callback_status_value: 'status',
  callback_order_id_value: 'order_id',
  callback_operator_id_value: 'opid',
  callback_remark: 'message',
  callback_success_value: 'SUCCESS',
  callback_failed_value: 'FAILED',
};

/** Two recharge providers with different languages: every operator goes to the first, then to the second. */
export async function make_providers(connection: Connection, simulators: string): Promise<void> {
  // Since `query` encodes nothing, the free text of a complaint gets its own placeholder in this
  // address, `{DISPUTE_MESSAGE_ENC}`. The JSON body of the second provider uses the plain
  // `{DISPUTE_MESSAGE}`.
  const one = `${simulators}/provider/one`;
  await insert(connection, 'apis', {
    ...BOTH,
    api_id: SIMULATED_PROVIDERS.one,
    api_name: 'Simulated One',
    api_url: `${one}/recharge?${query(ORDER)}`,
    status_check_url: `${one}/status?${query(QUESTION)}`,
    dispute_url: `${one}/dispute?${query({ ...QUESTION, message: '{DISPUTE_MESSAGE_ENC}' })}`,
  });

  // Here the addresses carry no placeholders: recharge, status and dispute are all POST, with
  // their fields in the payloads.
  const two = `${simulators}/provider/two`;
  const headers = JSON.stringify({ 'Content-Type': 'application/json' });
  await insert(connection, 'apis', {
    ...BOTH,
    api_id: SIMULATED_PROVIDERS.two,
    api_name: 'Simulated Two',
    api_format: 'XML',
    api_url: `${two}/recharge`,
    api_method: 'POST',
    headers,
    payload: JSON.stringify(ORDER),
    status_check_url: `${two}/status`,
    status_method: 'POST',
    status_headers: headers,
    status_payload: JSON.stringify(QUESTION),
    dispute_url: `${two}/dispute`,
    dispute_method: 'POST',
    dispute_headers: headers,
    dispute_payload: JSON.stringify(COMPLAINT),
    callback_api_method: 'POST',
  });

  // Pairs the two lists by position: index 0 gives `[1, 'AT', '201']` and index 11 gives `[12,
  // 'GPC', '212']`. A code added to one list needs its partner at the same place in the other. The
  // insert copies name and type from `operator_code`, so an id that is absent there adds no row
  // and raises no error.
  const codes = CODES.one.map((code, index) => [index + 1, code, CODES.two[index]!]);
  for (const [operator, first, second] of codes)
    for (const [api_id, name, code] of [
      [SIMULATED_PROVIDERS.one, 'Simulated One', first],
      [SIMULATED_PROVIDERS.two, 'Simulated Two', second],
    ])
      await connection.query(
        `INSERT INTO api_operator (api_id, api_name, operator_name, operator_type, operator_id)
         SELECT ?, ?, operator_name, operator_type, ? FROM operator_code WHERE operator_id = ?`,
        [api_id, name, code, operator],
      );
  // Joins `api_operator` twice, once for each provider. An operator without a row at both keeps
  // the route it had.
  await connection.query(
    `UPDATE operator_code o
     JOIN api_operator main USING (operator_name, operator_type)
     JOIN api_operator backup USING (operator_name, operator_type)
     SET o.api_id = main.api_id, o.api_operator_id = main.api_operator_id,
       o.backup_api_id = backup.api_id, o.backup_api_operator_id = backup.api_operator_id
     WHERE main.api_id = ? AND backup.api_id = ?`,
    [SIMULATED_PROVIDERS.one, SIMULATED_PROVIDERS.two],
  );
}

/** Single services and the message gateway. None may keep an address that leads out of a demo. */
export async function make_services(connection: Connection, simulators: string): Promise<void> {
  // The keys are `api_id` values of rows that must already be in `api`: an update adds none, so an
  // id that is not there is passed over.
  const services = { 9: 'bills', 10: 'nsdl', 51: 'upiatm', 52: 'planapi', 56: 'uti' };
  for (const [api_id, path] of Object.entries(services))
    await connection.query(
      "UPDATE api SET api_url = ?, username = 'demo', api_key = 'demo', password = 'demo' WHERE api_id = ?",
      [`${simulators}/${path}`, api_id],
    );
  // As if the operator had registered them.
  await connection.query(
    "UPDATE sms_templates SET dlt_template_id = CONCAT('demo', id) WHERE template_name LIKE '%_OTP'",
  );
  for (const [api_type, path] of [
    ['TEXT', 'send'],
    ['WHATSAPP', 'whatsapp'],
  ] as const)
    await insert(connection, 'sms_apis', {
      api_type,
      method: 'GET',
      status: 'ACTIVE',
      url: `${simulators}/sms/${path}?key=demo&to=@mobile&text=@msg&template=@templateid`,
      type: 'JSON',
      status_key: 'status',
      success_value: 'success',
    });
}
