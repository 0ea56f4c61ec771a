/*
 * Turns the parts of an income report into cards: sums by service, bonuses, top earners and days.
 * The exported components map their own records to the shared Line shape, and Lines draws these as
 * rows or draws nothing for an empty list. The words for team income depend on who is signed in
 * and come from useTeamWords, so that services and days name it alike. Amounts stay strings up to
 * the display and become numbers only for comparing and for the width of the bars.
 */
import { CalendarDays, UserRound } from 'lucide-react';
import type { ComponentProps } from 'react';
import { BONUSES, type Income, type IncomeKind, type IncomeService } from '../../../contract/reports.ts';
import { useAuth } from '../../frame/session.tsx';
import { Bar } from '../../kit/Bar.tsx';
import { Card } from '../../kit/Card.tsx';
import { counted, dateText, formatMoney } from '../../kit/format.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { ListRow } from '../../kit/ListRow.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { leadsOthers } from '../../menu.ts';
import { incomeLook } from './looks.ts';

/**
 * Title and note pass straight on to ListRow, while look goes to the icon and amount and side go
 * to MoneyText. A line has no id, so Lines keys the rows by their position.
 */
type Line = Pick<ComponentProps<typeof ListRow>, 'title' | 'note'> & {
  look: ComponentProps<typeof IconTile>;
  amount: string;
  /**
   * Without a side the amount is drawn in plain ink at base size; with one, MoneyText gets no
   * class and keeps its own look.
   */
  side?: 'credit';
};

/** A card of amounts; none where there is nothing to list. */
const Lines = ({ title, lines }: { title: string; lines: Line[] }) =>
  lines.length > 0 && (
    <Card title={title} aria-label={title}>
      {lines.map(({ look, amount, side, ...words }, at) => (
        <ListRow
          key={at}
          {...words}
          icon={<IconTile {...look} size={36} />}
          end={<MoneyText value={amount} side={side} className={side ? '' : 'text-base text-ink'} />}
        />
      ))}
    </Card>
  );

/**
 * The word in day becomes an object key beside Own and Bonus in Days, so it must differ from both
 * or one part would overwrite the other.
 */
const LEADER = { part: 'From team', group: 'Earned from your team', day: 'Team' };
const SHOP = { part: 'Commissions', group: 'Commissions', day: 'Commissions' };

/** A shop has no team; its commissions are its own, from cash withdrawals. */
export function useTeamWords() {
  const { user } = useAuth();
  // With no user in the session the words of a shop are used.
  return user && leadsOthers(user) ? LEADER : SHOP;
}

function business({ kind, orders, volume }: IncomeService) {
  const count = counted(orders, kind === 'own' ? 'order' : 'credit');
  // A volume of zero, or one that is no number, leaves just the count: 3 orders with a volume of
  // '0' show no business.
  return Number(volume) > 0 ? `${count} · ${formatMoney(volume)} business` : count;
}

/**
 * The order of groups is the order of the cards. A kind without services gives an empty list,
 * which Lines leaves out.
 */
export function Services({ services }: { services: IncomeService[] }) {
  const groups: Record<IncomeKind, string> = {
    own: 'Your own orders',
    team: useTeamWords().group,
    other: 'Offers & bonus',
  };
  // Taken over all groups, so bars can be compared between cards. Incomes of 200 and 50 give parts
  // of 1 and 0.25. The floor of 1 avoids dividing by zero when nothing was earned, and the 0.04
  // below keeps a stub of a bar for zero or negative income.
  const largest = Math.max(1, ...services.map(({ income }) => Number(income)));
  const line = (service: IncomeService): Line => ({
    look: incomeLook(service.key),
    title: service.label,
    note: (
      <>
        {business(service)}
        <Bar part={Math.max(0.04, Number(service.income) / largest)} />
      </>
    ),
    amount: service.income,
  });
  return Object.entries(groups).map(([group, title]) => (
    <Lines key={group} title={title} lines={services.filter(({ kind }) => kind === group).map(line)} />
  ));
}

/**
 * The satisfies clause ties the titles to BONUSES: a mode added there doesn't compile until it has
 * a title here.
 */
const BONUS_TITLES = {
  OFFER: 'Offer',
  REFER: 'Referral bonus',
  SHOP: 'Shop cashback',
  PROMO: 'Promotion bonus',
  IDACTIVE: 'Activation fee',
} as const satisfies Record<keyof typeof BONUSES, string>;

/**
 * Tags in a remark become spaces before it is cut to 90 characters. Cut first, a tag could lose
 * its closing bracket and then no longer match the pattern.
 */
export const Offers = ({ offers }: Pick<Income, 'offers'>) => (
  <Lines
    title="Offers & bonus received"
    lines={offers.map(({ date_time, mode, amount, remark }) => ({
      look: incomeLook(BONUSES[mode]),
      title: BONUS_TITLES[mode],
      note: `${dateText(date_time.slice(0, 10))} · ${(remark ?? '').replace(/<[^>]*>/g, ' ').slice(0, 90)}`,
      amount,
      side: 'credit',
    }))}
  />
);

export const TopEarners = ({ users }: { users: Income['top_users'] }) => (
  <Lines
    title="Top earners in your team"
    lines={users.map(({ username, amount }) => ({
      look: { icon: UserRound },
      title: username,
      note: 'Commission earned from this user',
      amount,
    }))}
  />
);

/**
 * Parts of exactly zero are left out and negative ones stay: own 20, team 0 and other -5 list only
 * Own and Bonus.
 */
export function Days({ days }: Pick<Income, 'days'>) {
  const { day } = useTeamWords();
  return (
    <Lines
      title="Day by day"
      lines={days.map(({ date, own, team, other, total }) => ({
        look: { icon: CalendarDays },
        title: dateText(date),
        // A day on which more was taken back than earned has a part below nothing.
        note: Object.entries({ Own: own, [day]: team, Bonus: other })
          .filter(([, amount]) => Number(amount) !== 0)
          .map(([part, amount]) => `${part} ${formatMoney(amount)}`)
          .join(' · '),
        amount: total,
      }))}
    />
  );
}
