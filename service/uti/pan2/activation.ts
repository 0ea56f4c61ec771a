/*
 * Marks the shop active, takes the fee and passes it on to the main site's owner within one
 * `atomic` block, so a fee that cannot be taken leaves the shop inactive.
 */
import { atomic, changes_row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { master } from '../../frame/site.ts';
import { new_order_id } from '../../money/order-id.ts';
import { fee_of, pass_fee_on, purchase_words, take_fee } from '../fees.ts';

/** Opens PAN 2.0 for a shop, once, against the main site's fee. */
export async function pan2_activate(buyer: Account): Promise<void> {
  const main = await master();
  const fee = { buyer, amount: fee_of(main.pancard_charge), order_id: new_order_id() };
  await atomic(async () => {
    // A shop that is already active changes no row and stops here, before a second fee. Updating
    // first lets one of two simultaneous requests through.
    if (!(await changes_row("UPDATE loginusers SET pancard_active = 'YES' WHERE id = ?", [buyer.id])))
      throw new ApiException('Service Already Activated!', 'DUPLICATE');
    await take_fee(fee, 'UTI 2.0', purchase_words('PAN 2.0 Service', buyer));
    await pass_fee_on(
      fee,
      main,
      `PAN 2.0 Service Activation Commission: ${buyer.username} - ${fee.order_id}`,
    );
  });
}
