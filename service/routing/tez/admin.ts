/*
 * Adds TezExchange to the providers and shows the balance of its account. Adding needs the
 * configured address and happens under a lock, with the entry in the admin log written afterwards.
 * The balance is asked with the key of the named row, and whatever goes wrong on the way ends as
 * an ApiException.
 */
import type { TezBalance } from '../../../contract/routing-desk.ts';
import { with_lock } from '../../database/locks.ts';
import { fetch_all } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { is_record, is_yes, number_in } from '../../frame/json.ts';
import { named_provider } from '../desk/providers.ts';
import { add_provider } from '../new-provider.ts';
import type { Provider } from '../providers.ts';
import { has_budget, said, TEZEXCHANGE, tzx_base, tzx_call, tzx_row_is } from './client.ts';
import { tzx_code_for } from './codes.ts';

/** Adds the row, switched off and with the code of every operator that is sold there. */
function add_tezexchange(): Promise<number> {
  // Without this address tzx_row_is fits no row, so the search for a duplicate below would find
  // nothing.
  if (!tzx_base())
    throw new ApiException(
      'Write the address of TezExchange into local.json first (addresses.tezexchange).',
      'CONFIG',
    );
  const there = () => {
    throw new ApiException('TezExchange is already added.', 'DUPLICATE');
  };
  const add = async () => {
    // Search and insertion share the lock, so that two requests at once cannot both find no row.
    // Rows are compared by address, so a renamed one still counts.
    if ((await fetch_all<Provider>('SELECT api_url FROM apis')).some(tzx_row_is)) there();
    return add_provider({ api_name: TEZEXCHANGE, api_url: tzx_base(), api_method: 'POST' }, tzx_code_for);
  };
  return with_lock('kavro_add_provider', 5, add, there);
}

export async function tez_add() {
  const admin = await acting();
  const api_id = await add_tezexchange();
  await admin_log(admin, 'api_add', `${api_id} ${TEZEXCHANGE}`);
  return out(true, 'TezExchange added. Enter its keys.', { api_id });
}

type Balance = { ok: boolean; message: string; data?: TezBalance };

/** Also the free test of the key and of their list of allowed addresses. */
async function tzx_balance(row: Provider): Promise<Balance> {
  // Tested before the budget, so that a missing key uses up no check.
  if (!row.api_key.trim()) return { ok: false, message: 'Enter the API key first (Edit > Login & keys).' };
  if (!(await has_budget('check'))) return { ok: false, message: 'Too many checks, wait a minute.' };
  const { answer, error } = await tzx_call(row, '/balance', 20);
  // A null answer ends here too. An error comes first, then their message: 'Bad key' with code 401
  // reads 'TezExchange: Bad key (code 401)'.
  if (answer?.success !== true) {
    const [words, code] = [
      error.slice(0, 200) || said(answer, 'message') || 'unreadable answer',
      said(answer, 'code'),
    ];
    return { ok: false, message: `TezExchange: ${words}${code && ` (code ${code})`}` };
  }
  // The amounts may stand under data or directly in the answer.
  const values = is_record(answer.data) ? answer.data : answer;
  const amount = (name: string) => number_in(values, name);
  const data = {
    balance: amount('balance'),
    available: amount('available_balance') ?? amount('balance'),
    hold: amount('hold_balance'),
    escrow: amount('escrow_balance'),
    active: is_yes(values.is_active ?? true),
  };
  return { ok: true, message: 'Connected', data };
}

export async function tez_balance() {
  const row = await named_provider();
  // tzx_call sends the row's key to TezExchange whatever the row's address is, so another
  // provider's key must stop here.
  if (!tzx_row_is(row)) throw bad_input('This API is not TezExchange.');
  const { ok, message, data } = await tzx_balance(row);
  if (!ok) throw new ApiException(message, 'PROVIDER');
  return out(true, message, data);
}
