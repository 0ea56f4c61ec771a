/*
 * Words a shop and its money for the office's table, one cell for each. About tells which store it
 * is and why it cannot be switched on, or failing that how it stands beside its twin in the other
 * network. Money works out the customer's part from the payout and the share. ShopsTab uses
 * hindrances too, to lock its switch.
 */
import { maybe_paise, NOTHING, percent_of, rate, short_rupees } from '../../../contract/money.ts';
import { payout_kind } from '../../../contract/shop.ts';
import type { DeskStore } from '../../../contract/shop-desk.ts';
import { Badge } from '../../kit/Badge.tsx';
import { dotted } from '../../kit/dotted.ts';
import { counted } from '../../kit/format.ts';
import type { Column } from '../../office/columns.tsx';
import { StoreName } from './StoreName.tsx';

/**
 * A figure of '5' becomes "5%" followed by ofWhat, or "₹5 per" followed by the kind; ofWhat is
 * left out for a fixed sum.
 */
function payoutText({ payout_type }: DeskStore, figure: string, ofWhat = '') {
  const kind = payout_kind(payout_type);
  return kind === 'percent' ? `${figure}%${ofWhat}` : `₹${figure} per ${kind}`;
}

const storePayoutText = (store: DeskStore) =>
  store.payout ? payoutText(store, store.payout) : 'an unknown amount';

/**
 * A percentage goes through the same sums as rupees: a payout of 10 at a share of 60 comes to 6,
 * read as 6% of the order or as ₹6. Where maybe_paise gives no value, NOTHING is used.
 */
const customerGetsText = (store: DeskStore, pct: number) =>
  payoutText(
    store,
    short_rupees(percent_of(maybe_paise(store.payout) ?? NOTHING, rate(pct))),
    ' of the order',
  );

const networkOf = ({ vc }: DeskStore) => (vc ? 'vCommission' : 'Cuelinks');

/**
 * beaten goes before dup, so a hidden store is told as hidden even while it is on; with neither
 * there is nothing to say.
 */
function twinWords({ beaten, dup, active }: DeskStore) {
  if (beaten) return 'hidden: the same store pays more in the other network';
  if (!dup) return '';
  return active
    ? 'shown: pays more than the same store in the other network'
    : 'same store is in both networks (the higher payout is shown)';
}

/** Why it cannot be switched on. */
export const hindrances = (store: DeskStore): string[] =>
  [
    store.cashback_ok !== 1 && 'no cashback allowed',
    store.in_api !== 1 && `gone from ${networkOf(store)}`,
    !['approved', 'open'].includes(store.access_status) &&
      (store.access_status.replaceAll('_', ' ') || 'not approved'),
  ].filter((words) => words !== false);

function About({ store }: { store: DeskStore }) {
  const why = hindrances(store).join(' · ');
  return (
    <StoreName
      store={store}
      tag={store.deeplink_ok === 1 && <Badge>product link</Badge>}
      note={
        <>
          {dotted(store.domain, store.category || 'Other', networkOf(store))}
          <span className={`block ${why ? 'text-bad' : 'text-wait'}`}>{why || twinWords(store)}</span>
        </>
      }
    />
  );
}

function Money({ store, usual }: { store: DeskStore; usual: number }) {
  // The store's own share goes before the usual one: with "50.00" and a usual 60 the customer gets
  // 50%, with null 60%.
  const pct = Number(store.user_pct ?? usual);
  return (
    <span className="block whitespace-normal py-1 wide:w-68">
      store pays {storePayoutText(store)}
      <span className="block text-sm text-soft">
        customer gets {pct}%{store.user_pct !== null && ' (own)'}
        {store.payout && ` = ${customerGetsText(store, pct)}`}
      </span>
      <span className="block text-faint text-sm">
        {counted(store.clicks, 'visit')} · {counted(store.sales, 'sale')}
      </span>
    </span>
  );
}

export const storeColumns = (usualPct: number): Column<DeskStore>[] => [
  { head: 'Shop', fills: true, phone: 'head', cell: (store) => <About store={store} /> },
  { head: 'Cashback', cell: (store) => <Money store={store} usual={usualPct} /> },
];
