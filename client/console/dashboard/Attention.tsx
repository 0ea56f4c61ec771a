/*
 * Shows the kinds of work that are waiting, each as a tile that leads to the page where it is
 * done. The table of tiles fixes their labels, targets and order, and the counts decide which of
 * them appear. Its type demands an entry for each waiting key except disputes, so a new key does
 * not pass the type check until it has a tile.
 */
import type { WaitingKey } from '../../../contract/console.ts';
import { Badge } from '../../kit/Badge.tsx';
import { ALWAYS } from '../../kit/dates.ts';
import { formatCount } from '../../kit/format.ts';
import type { Dashboard } from './answer.ts';
import { Panel, Tile, Tiles } from './Panel.tsx';

/** Each tile with its page. Disputes are told by their badge in the menu alone. */
const TILES: Record<Exclude<WaitingKey, 'disputes'>, readonly [label: string, page: string]> = {
  addmoney: ['Add money open', 'wallet-pending'],
  payouts: ['Payouts to send', 'payouts'],
  recharges: ['Recharges pending', `recharges?status=pending&from=${ALWAYS}`],
  kyc: ['KYC to review', 'kyc'],
  users: ['Users to approve', 'users?status=pending'],
  complaints: ['Open queries', 'complaints'],
  nsdl: ['NSDL PAN pending', 'orders/nsdl?status=pending'],
  utipan: ['PAN 2.0 pending', 'orders/uti?status=pending'],
  findpan: ['Find PAN pending', 'orders/find?status=pending'],
  coupons: ['Coupons pending', 'orders/token?status=pending'],
  psa: ['PSA requests', 'pending'],
  bank: ['Bank accounts pending', 'bank'],
  panapi: ['NSDL Offline pending', 'pan-apps'],
};

/** The work that waits for somebody. */
export function Attention({ waiting, coupons_waiting }: Pick<Dashboard, 'waiting' | 'coupons_waiting'>) {
  // Filters and maps in one pass: an empty array drops the tile. A count that is missing becomes
  // NaN, which is not above zero, so it is dropped like 0.
  const open = Object.entries(TILES).flatMap(([key, [label, page]]) => {
    const count = Number(waiting[key as WaitingKey]);
    return count > 0 ? [{ label, page, count }] : [];
  });
  // The badge counts kinds of work, not items: 3 open add-money requests and 2 KYC reviews give a
  // badge of 2.
  return (
    <Panel title="Needs your attention" action={open.length > 0 && <Badge tone="wait">{open.length}</Badge>}>
      {open.length === 0 && (
        <p className="text-dense text-soft">Nothing is waiting. Everything is settled.</p>
      )}
      <Tiles>
        {open.map(({ label, page, count }) => (
          <Tile key={page} to={`/admin/${page}`} head={formatCount(count)} label={label} />
        ))}
      </Tiles>
      {coupons_waiting.length > 0 && (
        <p className="mt-3 text-dense text-soft">
          Coupons waiting: {coupons_waiting.map(({ n, type }) => `${n} ${type.toUpperCase()}`).join(' · ')}
        </p>
      )}
    </Panel>
  );
}
