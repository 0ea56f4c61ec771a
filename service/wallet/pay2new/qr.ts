import { type Paise, rupees } from '../../../contract/money.ts';
import { text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { same_amount } from '../gateways/gateway.ts';
import { type P2nAnswer, p2n_call, p2n_ip } from './client.ts';
import { p2n_settings } from './settings.ts';

/** Whose QR it is: the account for the log, and the outlet that gets the money. */
type Outlet = { who: string; outlet: string };

type Wanted = {
  amount: Paise;
  latitude: string;
  longitude: string;
  customer_mobile: string;
  request_id: string;
};

/** Asks for a QR. `qr` is missing when none was made; the answer then says why. */
export async function p2n_make_qr(outlet: Outlet, wanted: Wanted) {
  const { product_code } = p2n_settings();
  const body = { ...wanted, amount: rupees(wanted.amount), product_code, ip: p2n_ip() };
  const answer = await p2n_call('/upiAtm/v1/generateQr', body, outlet);
  const text = text_in(answer, 'qrString');
  const order_id = cut(text_in(answer, 'order_id'), 80);
  const said = Number.parseInt(text_in(answer, 'displayExpirySec'), 10);
  const seconds = Math.min(300, Math.max(20, Number.isNaN(said) ? 60 : said));
  return { answer, qr: answer.status === 1 && text && order_id ? { text, order_id, seconds } : undefined };
}

type QrState = 'paid' | 'other amount' | 'failed' | 'pending';

export const AMOUNT_MISMATCH = 'Amount mismatch - check with Pay2New';

/** What became of a QR. An answer about another order says nothing. */
export async function p2n_qr_state(
  outlet: Outlet,
  order_id: string,
  amount: Paise,
): Promise<{ state: QrState; answer: P2nAnswer }> {
  const answer = await p2n_call('/upiAtm/v1/qrStatus', { order_id }, outlet);
  if (text_in(answer, 'order_id') !== order_id) return { state: 'pending', answer };
  if (answer.status !== 1) return { state: answer.status === 2 ? 'failed' : 'pending', answer };
  const paid = text_in(answer, 'txn_value').replaceAll(',', '');
  return { state: same_amount(paid, amount) ? 'paid' : 'other amount', answer };
}
