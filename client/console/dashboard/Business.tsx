/*
 * Two dashboard panels made of tiles: the services with their figures for today and the month, and
 * the accounts of the network by user type. Both only format what the dashboard answer holds, and
 * each tile links to the matching page.
 */
import { Activity } from 'lucide-react';
import { dotted } from '../../kit/dotted.ts';
import { formatCount, formatMoney } from '../../kit/format.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { adminNavItems } from '../../shell/adminNav.ts';
import type { Dashboard } from './answer.ts';
import { Panel, Tile, Tiles } from './Panel.tsx';

/** A service looks like its page in the menu. */
const iconOf = (page: string) => adminNavItems.find(({ to }) => to === page)?.icon ?? Activity;

/**
 * The amounts arrive as strings. '0.00' gives false rather than a formatted zero, so the tile
 * leaves out that corner.
 */
const amount = (value: string) => Number(value) > 0 && formatMoney(value);

/**
 * The icon is found by an exact match of `link` with a menu path; without one it is the general
 * `Activity` icon. A service with an empty link leads to '/admin'.
 */
export const ServicesToday = ({ business }: Pick<Dashboard, 'business'>) => (
  <Panel title="Services today" note="and this month">
    <Tiles broad>
      {business.map(({ key, label, link, today, waiting_today, amount_today, month, amount_month }) => (
        <Tile
          key={key}
          to={link || '/admin'}
          icon={<IconTile icon={iconOf(link)} size={36} />}
          head={formatCount(today)}
          end={amount(amount_today)}
          label={label}
          note={dotted(
            waiting_today > 0 && `${formatCount(waiting_today)} waiting`,
            `month ${formatCount(month)}`,
            amount(amount_month),
          )}
        />
      ))}
    </Tiles>
  </Panel>
);

/**
 * `key` is also the value of the user type filter in the link, so it must be one that the users
 * page knows.
 */
export const Network = ({
  network,
  users_total,
  users_today,
}: Pick<Dashboard, 'network' | 'users_total' | 'users_today'>) => (
  <Panel
    title="Your network"
    note={`${formatCount(users_total)} accounts · ${formatCount(users_today)} joined today`}
  >
    <Tiles>
      {network.map(({ key, label, users, active, balance }) => (
        <Tile
          key={key}
          to={`/admin/users?usertype=${key}`}
          head={formatCount(users)}
          end={formatMoney(balance)}
          label={label}
          note={`${formatCount(active)} active`}
        />
      ))}
    </Tiles>
  </Panel>
);
