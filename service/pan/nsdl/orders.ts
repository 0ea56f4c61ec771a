import { paise } from '../../../contract/money.ts';
import { margin_shares } from '../../money/margins.ts';
import { type OrderKind, order_state, type PaidOrder } from '../../money/order-kind.ts';
import type { Share } from '../../money/shares.ts';

export const APPLICATIONS: OrderKind = {
  table: 'ekycpancard',
  owner: 'user_id',
  price: 'amount',
  mode: 'NSDLPAN',
  prefix: { debit: '', shares: 'TXN' },
  words: { pending: ['Pending'], success: ['Success'], failed: ['Failed'] },
};

/** A row of `ekycpancard`. */
export type Application = Record<'id' | 'user_id' | 'is_prime', number> &
  Record<'order_id' | 'name' | 'mobile' | 'status' | 'remark' | 'ack_no' | 'redirect_page', string> &
  Record<'date_time' | 'redirect_url' | 'apipartner_order_id' | 'encrypted_data', string> & {
    response: string | null;
    ours: number | null;
  };

/** Through whom an application was opened, as `is_prime` says it. Any other value: by the older web portal. */
export const OPENED_AT = { rechpay: 1, inspay: 3 };

export const opened_at = ({ is_prime }: Pick<Application, 'is_prime'>): 'inspay' | 'rechpay' | 'web' => {
  if (Number(is_prime) === OPENED_AT.inspay) return 'inspay';
  return Number(is_prime) === OPENED_AT.rechpay ? 'rechpay' : 'web';
};

export const is_open = ({ status }: Pick<Application, 'status'>): boolean =>
  order_state(APPLICATIONS, status) === 'pending';

/** Every account has a price of its own here, whatever its plan. */
export const nsdl_shares = (order: PaidOrder, applicant: string): Promise<Share[]> =>
  margin_shares(order.owner, {
    parents: 4,
    price: ({ p_nsdl }) => paise(p_nsdl ?? 0),
    paid: order.price,
    remark: () => `NSDL EKYC PAN Commission: ${applicant} - ${order.order_id}`,
  });
