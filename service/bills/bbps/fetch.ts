/*
 * Gets a bill from one of two sources and brings both answers into the same result shape. Billers
 * routed through MobiKwik are asked there under their routed code; the others go to the bill
 * information service under a code looked up by name and type. A missing code, missing credentials
 * or a refusal comes back as status 0 with a message, which the caller turns into an error through
 * required_bill.
 */
import { fetch_value } from '../../database/sql.ts';
import { api_credentials } from '../../frame/api-credentials.ts';
import { http_call } from '../../frame/http.ts';
import { is_record, read_json, text_in } from '../../frame/json.ts';
import type { Operator } from '../../money/operators.ts';
import { further_fields } from '../../routing/mobikwik/orders.ts';
import { mk_agent, mk_api_id } from '../../routing/mobikwik/settings.ts';
import { provider_and_code } from '../../routing/providers.ts';
import { type BillFetchResult, found_bill, no_bill, refused_bill } from '../bill-token.ts';
import { view_bill } from '../view-bill.ts';

const BILL_INFORMATION = 9;
const NO_CODE = 'Operator code not found.';

/** Asks for a customer's bill: MobiKwik where it also takes the payment, else the bill information service. */
export async function bbps_fetch_bill(
  biller: Operator,
  account: string,
  optional: string[],
): Promise<BillFetchResult> {
  // A biller without an api_id goes straight to the information service, and the check also lets
  // mk_fetch_bill rely on the id being there.
  if (biller.api_id !== null && biller.api_id === (await mk_api_id()))
    return mk_fetch_bill(biller, account, optional);
  const operator_code = await fetch_value<string | null>(
    'SELECT operator_id FROM api_operator WHERE api_id = ? AND operator_name = ? AND operator_type = ?',
    [BILL_INFORMATION, biller.operator_name, biller.operator_type],
  );
  // A missing row, a null and a blank code all end here, before any request goes out.
  if (!operator_code?.trim()) return no_bill(NO_CODE);
  const { api_url, api_key, username } = await api_credentials(BILL_INFORMATION);
  if (!api_url || !api_key || !username) return no_bill('API configuration missing.');

  const query = new URLSearchParams({
    username: String(username),
    token: String(api_key),
    number: account,
    operator_code,
  });
  // Positions count from 0 and names from 1, so the first value goes out as optional1. Empty ones
  // are sent too.
  for (const [at, value] of optional.entries()) query.set(`optional${at + 1}`, value);
  const { body, error } = await http_call(
    'GET',
    `${String(api_url).replace(/\/+$/, '')}/api/billinfo?${query}`,
  );
  if (error) return refused_bill(`cURL error: ${error}`);
  const answer = read_json(body);
  if (!is_record(answer)) return refused_bill('Invalid JSON response.');
  const [bill, message] = [answer.bill, text_in(answer, 'message')];
  // Success may come as a 1 or as a JSON true. Even then an empty bill counts as a refusal.
  const found = text_in(answer, 'status') === '1' || answer.status === true;
  return found && is_record(bill) && Object.keys(bill).length > 0
    ? found_bill(bill, message)
    : refused_bill(message);
}

async function mk_fetch_bill(
  biller: Operator,
  account: string,
  optional: string[],
): Promise<BillFetchResult> {
  const { code } = await provider_and_code(biller.api_id!, biller.api_operator_id);
  if (!code?.trim()) return no_bill(NO_CODE);
  const result = await view_bill({
    cn: account,
    op: code,
    ...(await mk_agent()),
    adParams: further_fields(optional),
  });
  if (result.status === 0) return result;
  // bill_limits reads `fixed`, not `part_ok`. Only an explicit false forbids part payment; an
  // absent part_ok gives fixed: false.
  const { part_ok, ...bill } = result.bill;
  return found_bill({ ...bill, fixed: part_ok === false });
}
