import { fetch_one } from '../database/sql.ts';
import { type Answer, ApiException, out } from '../frame/answer.ts';
import { seconds_since } from '../frame/clock.ts';
import { input, param, raw_param, was_sent } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { client_network, request } from '../frame/request.ts';
import { is_callback_key } from '../frame/secrets.ts';
import { without_markup } from '../frame/text.ts';
import { can_be_asked } from './adapters.ts';
import { provider_text, text_at, word_in } from './answers.ts';
import { is_about_last } from './attempts.ts';
import { type Claim, count_report, keep_claim, keep_doubt } from './claims.ts';
import { log_report } from './order-log.ts';
import { no_such_order, type Order } from './orders.ts';
import { NO_CHANGE, settle_recharge } from './outcome.ts';
import { api_definition, type Provider } from './providers.ts';
import { is_done_for_good, recharge_status_from_provider, TOO_OLD } from './status.ts';
import { tzx_row_is } from './tez/client.ts';
import { tzx_callback } from './tez/webhook.ts';
import { WAITS } from './times.ts';

/** Providers report here how an order ended. Anybody can call: what cannot be verified must carry a key. */
export async function callback(): Promise<Answer> {
  const [in_path = '', key_in_path = ''] = request().path;
  const id = [in_path, param('id')].find((text) => /^\d+$/.test(text)) ?? '';
  if (!id || id.length > 9) throw new ApiException('Missing API id.', 'BAD_INPUT', 400);
  const provider = await api_definition(Number(id));
  const can_ask = provider && can_be_asked(provider);
  const has_key =
    provider && !can_ask && (await is_callback_key(key_in_path || raw_param('key'), provider.api_id));
  // Whoever has the key may never say it again, and a busy provider calls from one address.
  if (!has_key) await throttle(`cb:ip:${client_network()}`, 240, 60);
  if (!provider) throw new ApiException('API not found.', 'NOT_FOUND', 404);
  if (tzx_row_is(provider)) return tzx_callback(provider);
  if (!can_ask && !has_key) throw new ApiException('Access denied.', 'FORBIDDEN', 403);

  const { order_id, claim } = read_claim(provider);
  if (!claim) return stays('Received. This status is not final, the order stays as it is.', 'ignored');
  const order = await fetch_one<Order>('SELECT * FROM recharges WHERE api_id = ? AND order_id = ?', [
    provider.api_id,
    order_id,
  ]);
  if (!order) throw no_such_order();
  await count_report(order, provider.api_id);

  // Who cannot be asked may never say it again; a success that was denied too early or in a race is looked at again.
  if (!can_ask) await keep_claim(order, claim);
  else if (claim.state === 'failed') await keep_doubt(order);
  if (seconds_since(order.time) < WAITS.settlement)
    return stays('Received. The order is too new, it will be settled by the status check shortly.', 'queued');
  await log_report(order, provider, claim.said);
  const known = order.status.toLowerCase();
  if (claim.state === known) return stays(NO_CHANGE, known);
  if (is_done_for_good(order)) return stays(TOO_OLD, 'ignored');
  return can_ask ? settle_as_asked(order, claim) : settle_as_claimed(order, claim);
}

const stays = (message: string, state: string) => out(true, message, { state });

/** A field of the report by its name, or by its path as in an answer: "data.status". */
const told = (name: string): string =>
  was_sent(name) ? param(name) : without_markup(text_at(input(), name));

/** The fields have the names that the provider's row tells; no claim when its status is not final. */
function read_claim(provider: Provider): { order_id: string; claim: Claim | null } {
  const { callback_status_value: status_name, callback_order_id_value: order_name } = provider;
  if (!status_name || !order_name)
    throw new ApiException('This API has no callback keys configured.', 'CONFIG', 400);
  const word = told(status_name);
  const order_id = told(order_name);
  if (!word || !order_id || order_id.length > 60)
    throw new ApiException('Status or order id missing.', 'BAD_INPUT', 400);

  const success = word_in(provider.callback_success_value, word);
  if (!success && !word_in(provider.callback_failed_value, word)) return { order_id, claim: null };
  const { key: _, ...fields } = input();
  const claim: Claim = {
    state: success ? 'success' : 'failed',
    opid: told(provider.callback_operator_id_value),
    message: told(provider.callback_remark),
    // Whoever looks for the order's number there finds it as a text.
    said: JSON.stringify(fields, (_, value) => (typeof value === 'object' ? value : provider_text(value))),
  };
  return { order_id, claim };
}

/** The callback only says that it is worth asking; the provider's own answer decides. */
async function settle_as_asked(order: Order, claim: Claim): Promise<Answer> {
  const { status, opid, message, ...of_complaint } = await recharge_status_from_provider(order);
  if (status === 'pending')
    return stays(
      'Callback received but the provider still reports it as pending; it will be re-checked.',
      'pending',
    );
  const reference = opid || unproven_opid(claim, status);
  return stays(await settle_recharge(order, status, reference, message, of_complaint), status);
}

/** Anybody may have written the report, and the shop reads what the order says: only a plain reference is taken from it. */
const unproven_opid = ({ state, opid }: Claim, confirmed: Claim['state']): string =>
  state === confirmed && /^[A-Za-z0-9-]+$/.test(opid) ? opid : '';

async function settle_as_claimed(order: Order, claim: Claim): Promise<Answer> {
  if (!(await is_about_last(order, claim)))
    return stays('Received. This is about an earlier attempt, the order stays as it is.', 'ignored');
  return stays(await settle_recharge(order, claim.state, claim.opid, claim.message), claim.state);
}
