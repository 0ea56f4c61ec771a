/*
 * Draws a member's own orders with the cashback each brought and, when there is any, a second card
 * for cashback from the team. Everything comes in as props; nothing is fetched or kept in state
 * here. Own sales are copied and sorted by date before they are drawn, while team entries keep the
 * order they arrive in. Both cards are built from the same heading and line pieces, so a change to
 * either piece shows in both.
 */
import { ReceiptText } from 'lucide-react';
import type { ReactNode } from 'react';
import type { Earnings, MemberSale } from '../../../contract/shop.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Card } from '../../kit/Card.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { dateText, formatMoney } from '../../kit/format.ts';
import { StoreLogo } from '../StoreLogo.tsx';

/**
 * Looked up by a sale's status. A status without an entry is shown as it came, so a new one from
 * the service gives a raw word and not an empty cell.
 */
const STATUS_WORDS: Record<string, string> = {
  rejected: 'Not confirmed',
  pending: 'Waiting for the store',
  validated: 'Confirmed, cashback soon',
};

/**
 * The credited mark is looked at before the status: a sale with credited 2 and status validated
 * reads "Not paid", not "Confirmed, cashback soon". Sales with credited 1 don't get here, since
 * the list shows their amount instead.
 */
const saleStatusWord = ({ status, credited }: MemberSale) =>
  credited === 2 ? 'Not paid' : (STATUS_WORDS[status] ?? status);

const Gain = ({ amount }: { amount: string | null }) => (
  <b className="figures font-semibold text-ok">+{formatMoney(amount)}</b>
);

const Line = ({ store, note, children }: { store: string; note: string; children: ReactNode }) => (
  <li className="flex items-center gap-3 border-line border-t py-2.5">
    <StoreLogo store={{ name: store }} size={36} />
    <div className="min-w-0 flex-1">
      <p className="truncate font-medium">{store}</p>
      <p className="text-faint text-sm">{note}</p>
    </div>
    {children}
  </li>
);

const Sum = ({ label, amount, children }: { label: string; amount: string; children?: ReactNode }) => (
  <header className="flex items-center justify-between gap-3 pb-3">
    <div>
      <h2 className="text-dense text-soft">{label}</h2>
      <p className="figures font-semibold text-3xl">{formatMoney(amount)}</p>
    </div>
    {children}
  </header>
);

export function MyCashback({
  sales,
  earned,
  waiting,
  team,
  team_earned,
}: Earnings & { sales: MemberSale[] }) {
  // The service orders them by their numbers, of which each network has its own.
  const newestFirst = [...sales].sort((one, other) =>
    (other.txn_date ?? '').localeCompare(one.txn_date ?? ''),
  );
  // A sale without a date compares as an empty string and so lands at the end of the list. With no
  // sales, the large empty state appears only if the team list is empty too; otherwise one line of
  // text does, as the team card follows below. The team lines use their position as key, because
  // no id is read from those entries.
  return (
    <>
      <Card aria-label="My orders" className="pb-1.5">
        <Sum label="Earned so far" amount={earned}>
          {waiting > 0 && <Badge tone="wait">{waiting} waiting</Badge>}
        </Sum>
        {sales.length === 0 &&
          (team.length === 0 ? (
            <EmptyState
              icon={ReceiptText}
              title="No orders yet."
              text="Shop through a store and it will show here."
            />
          ) : (
            <p className="pb-2.5 text-dense text-soft">
              No orders yet. Shop through a store and it will show here.
            </p>
          ))}
        <ul>
          {newestFirst.map((sale) => (
            <Line
              key={sale.id}
              store={sale.campaign_name}
              note={`${dateText(sale.txn_date)}${sale.sale_amount ? ` · order ${formatMoney(sale.sale_amount)}` : ''}`}
            >
              {sale.credited === 1 ? (
                <Gain amount={sale.share} />
              ) : (
                <span className="max-w-24 text-right font-medium text-sm text-soft wide:max-w-none">
                  {saleStatusWord(sale)}
                </span>
              )}
            </Line>
          ))}
        </ul>
      </Card>
      {team.length > 0 && (
        <Card aria-label="Team cashback" className="pb-1.5">
          <Sum label="Team cashback earned" amount={team_earned} />
          <ul>
            {team.map(({ campaign_name, credited_at, from_user, amount }, at) => (
              <Line
                key={at}
                store={campaign_name}
                note={`${dateText(credited_at.slice(0, 10))} · from ${from_user}`}
              >
                <Gain amount={amount} />
              </Line>
            ))}
          </ul>
        </Card>
      )}
    </>
  );
}
