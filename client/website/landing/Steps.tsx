/*
 * Explains the way to the first sale as an ordered list built from STEPS, with a numbered icon for
 * each entry.
 */
import type { CSSProperties } from 'react';
import { Heading } from '../Heading.tsx';
import { STEPS } from '../page-content.ts';

/**
 * place counts from 0, so the badge shows place + 1, while --i passes the bare 0, 1, 2, 3 to the
 * styles. The heading's "4" and the four columns are written out rather than taken from
 * STEPS.length, so a change in the number of steps touches both.
 */
export const Steps = () => (
  <section className="lp-section">
    <Heading eyebrow="How it works" title="Start earning in" end="4 simple steps">
      From your mobile number to the first sale.
    </Heading>
    <ol className="grid gap-6 wide:grid-cols-2 side:grid-cols-4">
      {STEPS.map(({ title, text, icon: Icon }, place) => (
        <li
          key={title}
          style={{ '--i': place } as CSSProperties}
          className="lp-rv lp-step relative flex gap-4 side:block"
        >
          <span className="relative grid size-14 shrink-0 place-items-center rounded-full bg-brand-tint text-brand">
            <Icon aria-hidden className="size-6" />
            <span className="absolute -top-1 -right-1 grid size-6 place-items-center rounded-full bg-brand font-semibold text-on-brand text-sm">
              {place + 1}
            </span>
          </span>
          <div className="side:mt-4">
            <h3 className="font-semibold text-lg">{title}</h3>
            <p className="mt-0.5 text-pretty text-soft">{text}</p>
          </div>
        </li>
      ))}
    </ol>
  </section>
);
