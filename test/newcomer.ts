/*
 * Adds a retailer's account straight through the service's own function and returns it with a
 * session token. The caller gets the token itself, while the row holds what stored_session makes
 * of it.
 */
import { add_account } from '../service/accounts/new-account.ts';
import type { Row } from '../service/database/sql.ts';
import { bad_input } from '../service/frame/errors.ts';
import { new_token, stored_session } from '../service/frame/passwords.ts';
import { as_request } from '../service/frame/request.ts';

let made = 0;

/** A signed-in retailer who has not paid his activation fee. */
export async function newcomer(columns: Row = {}) {
  const person = {
    usertype: 'retailer',
    status: 'paywait',
    owner_name: 'Meena Rao',
    mobile_no: String(9_700_000_000 + ++made),
    email_id: `meena${made}@example.in`,
    plan_name: 'Retailer',
    createby: 'ADMIN',
    web_url: 'localhost',
    ...columns,
  };
  const app_token = new_token();
  const row = { ...person, app_token: stored_session(app_token) };
  return { ...person, app_token, ...(await as_request(() => add_account(row, bad_input))) };
}
