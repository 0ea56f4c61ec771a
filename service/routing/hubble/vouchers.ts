// A card's number is cash. It is stored sealed, and opened only for the one who bought it.

import type { Voucher } from '../../../contract/recharge.ts';
import { exists } from '../../database/sql.ts';
import { is_record, number_in, read_list, text_in, value_in, write_json } from '../../frame/json.ts';
import { safe } from '../../frame/sealing.ts';

const are_cards_sealed = async () =>
  (await exists("gift_orders WHERE vouchers <> ''")) || exists("hubble_recharge WHERE vouchers <> ''");

const cards = safe('gift.key', 'Gift card storage is not ready.', are_cards_sealed);

export const go_seal = (vouchers: Voucher[]): Promise<string> => cards.seal(write_json(vouchers));

/** Empty for whatever was not sealed here. */
export const go_open = async (sealed: string | null): Promise<Voucher[]> =>
  read_list<Voucher>(await cards.open(sealed));

/** The cards in Hubble's record of an order. One that can't be spent yet, for want of a number, is none. */
export function vouchers_in(record: unknown): Voucher[] {
  const sent = value_in(record, 'vouchers');
  const cards = (Array.isArray(sent) ? sent : []).filter(is_record).map((card) => ({
    cardType: text_in(card, 'cardType'),
    cardNumber: text_in(card, 'cardNumber'),
    cardPin: text_in(card, 'cardPin'),
    validTill: text_in(card, 'validTill'),
    amount: number_in(card, 'amount'),
  }));
  return cards.filter(({ cardNumber, cardPin }) => cardNumber || cardPin);
}
