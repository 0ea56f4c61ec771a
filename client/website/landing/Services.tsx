/*
 * Shows the service groups as cards, each with a heading and a grid of its single services. All
 * content comes from SERVICE_GROUPS; the group's colour is set once as --accent on the card, and
 * the small icons inside inherit it.
 */
import type { CSSProperties } from 'react';
import { CLASS } from '../../frame/classes.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { Heading } from '../Heading.tsx';
import { SERVICE_GROUPS } from '../page-content.ts';

/**
 * The id has to stay 'services', the name the footer's buttons ask for. place % 2 numbers the
 * cards by column in the two-column layout, 0, 1, 0, 1, so --i doesn't grow with each row. Titles
 * are keys among the groups, names within one group.
 */
export const Services = () => (
  <section id="services" className="lp-section">
    <Heading eyebrow="Services" title="Everything your counter needs," end="one dashboard">
      One balance, one app and one history for all of it.
    </Heading>
    <div className="grid grid-cols-1 gap-3 wide:grid-cols-2 wide:gap-4">
      {SERVICE_GROUPS.map(({ title, text, icon, color, items }, place) => (
        <article
          key={title}
          style={{ '--i': place % 2, '--accent': color } as CSSProperties}
          className="lp-rv rounded-card bg-card p-4 shadow-card wide:p-6"
        >
          <header className="flex items-center gap-3.5">
            <IconTile icon={icon} color={color} size={48} />
            <div>
              <h3 className="font-semibold text-xl">{title}</h3>
              <p className="text-dense text-soft">{text}</p>
            </div>
          </header>
          <ul className="mt-4 grid grid-cols-2 gap-2">
            {items.map(([name, Icon]) => (
              <li
                key={name}
                className={`${CLASS.landingService} flex min-h-11 items-center gap-2.5 rounded-field bg-sunk px-3 py-2 font-medium text-dense leading-tight`}
              >
                <Icon aria-hidden className="size-4.5 shrink-0 text-accent" />
                {name}
              </li>
            ))}
          </ul>
        </article>
      ))}
    </div>
  </section>
);
