import type { CSSProperties } from 'react';
import { Link } from 'react-router';
import type { WaitingCounts } from '../../../contract/console.ts';
import { CountBadge } from '../../inbox/CountBadge.tsx';
import { adminGroupLooks, adminNavGroups, waitingFor } from '../../shell/adminNav.ts';
import { Panel } from './Panel.tsx';

/** The whole console at a glance, for whoever does not know yet where something is. */
export const AllSections = ({ waiting }: { waiting: WaitingCounts }) => (
  <Panel title="All sections" note="by category">
    <div className="gap-x-6 wide:columns-2 split:columns-3">
      {adminNavGroups
        .filter(({ id }) => id !== 'overview')
        .map(({ id, title, items }) => (
          <section
            key={id}
            className="mb-5 break-inside-avoid"
            style={{ '--accent': adminGroupLooks[id]?.color } as CSSProperties}
          >
            <h3 className="border-line border-b pb-1.5 font-semibold text-dense">{title}</h3>
            <ul>
              {items.map((item) => (
                <li key={item.to}>
                  <Link
                    to={item.to}
                    className="flex min-h-11 items-center gap-2.5 text-dense text-soft hover:text-ink side:min-h-9"
                  >
                    <item.icon aria-hidden className="size-4.5 shrink-0 text-accent" />
                    <span className="min-w-0 flex-1">{item.label}</span>
                    <CountBadge count={waitingFor([item], waiting)} className="bg-sunk text-ink" />
                  </Link>
                </li>
              ))}
            </ul>
          </section>
        ))}
    </div>
  </Panel>
);
