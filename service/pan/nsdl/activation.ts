import { maybe_paise, minus, NOTHING, type Paise, short_rupees } from '../../../contract/money.ts';
import { atomic, changes_row } from '../../database/sql.ts';
import { type Account, account_by_id, account_by_username } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { home_site, type Site } from '../../frame/site.ts';
import { wallet_move } from '../../money/ledger.ts';
import { credit_once } from '../../money/once.ts';
import { new_order_id } from '../../money/order-id.ts';

const amount_of = (setting: unknown): Paise => maybe_paise(setting) ?? NOTHING;

const parent_of = async (account: Account | undefined) =>
  account?.createby ? account_by_username(account.createby) : undefined;

type FeeShare = [Account | undefined, Paise];

/** Who gets what of the fee, from the buyer upwards. A white-label owner who stands in the chain ends it: the rest is his. */
async function fee_shares(buyer: Account, prices: Site): Promise<FeeShare[]> {
  const distributor = await parent_of(buyer);
  const owner = await account_by_id(prices.users);
  const chain: FeeShare[] = [
    [distributor, amount_of(prices.nsdl_ad)],
    [await parent_of(distributor), amount_of(prices.nsdl_md)],
  ];
  const end = owner?.usertype === 'wluser' ? chain.findIndex(([account]) => account?.id === owner.id) : -1;
  const below = end < 0 ? chain : chain.slice(0, end);
  const owners_part = minus(amount_of(prices.nsdl_rt), amount_of(owner?.nsdl_id_charge));
  return [...below, [owner, below.reduce((left, [, amount]) => minus(left, amount), owners_part)]];
}

/** No more is shared out than was paid, whatever the site's prices say. The nearest to the buyer comes first. */
function covered_by(fee: Paise, shares: FeeShare[]): FeeShare[] {
  let left = fee;
  return shares.map(([account, wanted]) => {
    if (!account || wanted <= 0) return [account, NOTHING];
    const amount = Math.min(wanted, left) as Paise;
    left = minus(left, amount);
    return [account, amount];
  });
}

/** Opens the service for a shop, once, against its site's fee. An account that stands in two places gets the first share only. */
export async function nsdl_activate(buyer: Account): Promise<void> {
  const prices = await home_site(buyer);
  const fee = amount_of(prices.nsdl_rt);
  const shares = covered_by(fee, await fee_shares(buyer, prices));
  const order_id = new_order_id();
  const reference = `NSDL${order_id}`;
  const about = 'Purchase NSDL e-KYC PAN Service:';
  await atomic(async () => {
    if (!(await changes_row("UPDATE loginusers SET nsdl_active = 'YES' WHERE id = ?", [buyer.id])))
      throw new ApiException('Service already activated.', 'DUPLICATE');
    if (fee <= 0) return;
    const remark = `${about} ${buyer.username} - ${buyer.owner_name}`;
    await wallet_move(buyer, { type: 'debit', amount: fee, mode: 'NSDL', reference, remark, order_id });
    for (const [account, amount] of shares)
      if (account)
        await credit_once(account, {
          amount,
          mode: 'COMMISSION',
          reference,
          remark: `${about} Rs.${short_rupees(amount)} Commission Credit`,
          order_id,
          counterparty: buyer.username,
        });
  });
}
