import { minus, NOTHING, type Paise, percent_of, rate } from '../../../contract/money.ts';
import { own } from '../../frame/json.ts';
import type { Share } from '../../money/shares.ts';
import type { Parent } from '../../money/upline.ts';

/**
 * Who gets what of a withdrawal's pool, for a chain that begins with the shop. Each earns what his type's share adds
 * to the best one below him, so together they never get more than the pool. The rest stays with the company.
 */
export function p2n_distribute(
  chain: Parent[],
  pool: Paise,
  shares: Record<string, number>,
): Omit<Share, 'remark'>[] {
  const earners: Omit<Share, 'remark'>[] = [];
  let best = NOTHING;
  for (const [level, account] of chain.entries()) {
    if (level > 0 && account.usertype === 'mainadmin') break;
    const share = percent_of(pool, rate(own(shares, account.usertype)));
    if (share <= best) continue;
    earners.push({
      to: account,
      through: (chain[level - 1] ?? account).username,
      amount: minus(share, best),
    });
    best = share;
  }
  return earners;
}
