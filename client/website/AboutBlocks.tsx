/*
 * Renders the blocks about the company from the lists and texts in page-content.ts: its story, the
 * pillars, the numbered reasons to join and the founder's quote. The blocks hold no state and do
 * not depend on each other, so a page can place them in any order. Only the story takes a prop,
 * and it brings the orbit drawing along as its second column. Titles from the lists serve as React
 * keys, so they must differ within a list.
 */
import { Quote } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Link } from 'react-router';
import { PRODUCT } from '../frame/product.ts';
import { buttonLook } from '../kit/Button.tsx';
import { CardGrid, ItemCard, Ticks } from './Cards.tsx';
import { Heading } from './Heading.tsx';
import { FOUNDER, ORBIT, PILLARS, STORY_POINTS, WHY_JOIN } from './page-content.ts';

// What the landing and about pages both say about us.

/** With `more` it leads to the page that tells the rest. */
export const AboutStory = ({ more }: { more?: boolean }) => (
  <div className="grid items-center gap-8 side:grid-cols-2 side:gap-14">
    <div className="grid content-start gap-5">
      <Heading
        eyebrow={`About ${PRODUCT}`}
        title={`Welcome to ${PRODUCT}, your`}
        end="trusted digital partner"
      >
        {PRODUCT} is a portal for shops that do more than sell goods. People come to you to recharge a phone,
        to pay a bill or to get a PAN card, and you earn on each of these errands.
      </Heading>
      <p className="lp-rv max-w-160 text-pretty text-lg text-soft">
        Everything is paid from one wallet and written into one history, whether you work at a counter of your
        own or lead a team of shops.
      </p>
      <Ticks points={STORY_POINTS} />
      {more && (
        <Link
          to="/about"
          className={`${buttonLook({ kind: 'plain', size: 'large' })} wide:justify-self-start`}
        >
          Read more about us
        </Link>
      )}
    </div>
    <AboutOrbit />
  </div>
);

/**
 * Each icon sits at the top centre of a layer as large as the outer ring, and turning the layer
 * carries it round to its place. With six icons the third is at place 2, so its layer turns 120
 * degrees and the icon itself turns back by 120 to stay upright. The negative margins are half the
 * badge's size and centre it on the ring's edge. The middle disc has the same inset as the
 * innermost ring and covers it. The drawing is hidden from screen readers as decoration.
 */
const AboutOrbit = () => (
  <div aria-hidden className="lp-rv relative mx-auto aspect-square w-full max-w-96">
    {['inset-[8%]', 'inset-[20%]', 'inset-[31%]'].map((size) => (
      <span key={size} className={`absolute rounded-full border border-line ${size}`} />
    ))}
    <span className="lp-deep absolute inset-[31%] grid place-content-center rounded-full text-center text-white shadow-lift">
      <b className="font-semibold text-xl">{PRODUCT}</b>
      <span className="text-xs">Digital partner</span>
    </span>
    <span className="lp-orbit absolute inset-[8%]">
      {ORBIT.map((Icon, place) => (
        <span
          key={place}
          className="absolute inset-0"
          style={{ transform: `rotate(${(360 / ORBIT.length) * place}deg)` }}
        >
          <span className="absolute top-0 left-1/2 -mt-6 -ml-6 grid size-12 place-items-center rounded-full bg-card text-brand shadow-card ring-1 ring-line">
            <Icon className="size-5.5" style={{ rotate: `${(-360 / ORBIT.length) * place}deg` }} />
          </span>
        </span>
      ))}
    </span>
  </div>
);

/**
 * `place` passes the card's position in the list on to ItemCard.
 */
export const AboutPillars = () => (
  <CardGrid columns={4}>
    {PILLARS.map((pillar, place) => (
      <ItemCard key={pillar.title} item={pillar} place={place} />
    ))}
  </CardGrid>
);

/**
 * The number comes from the position, so moving a reason renumbers the cards: place 0 shows "01".
 * The colour is handed over as a CSS variable, and the cast is needed because CSSProperties does
 * not know custom properties. On narrow screens the number floats beside the text; from `wide` on
 * it is pinned to the corner.
 */
export const WhyJoinCards = () => (
  <CardGrid columns={4}>
    {WHY_JOIN.map((reason, place) => (
      <ItemCard key={reason.title} item={reason} place={place}>
        <span
          style={{ '--accent': reason.color } as CSSProperties}
          className="float-right ml-3 font-semibold text-3xl text-accent tabular-nums opacity-75 wide:absolute wide:top-5 wide:right-5"
        >
          {String(place + 1).padStart(2, '0')}
        </span>
      </ItemCard>
    ))}
  </CardGrid>
);

/**
 * The large quote mark reaches past the top edge and is clipped by the figure's hidden overflow.
 * The text block is `relative` so that, coming later, it is painted over the mark and not under
 * it. Mark and initials are hidden from screen readers, which get the quote and the full name.
 */
export const FounderQuote = () => (
  <figure className="lp-rv relative grid gap-5 overflow-hidden rounded-sheet bg-brand-tint p-5 wide:flex wide:items-center wide:gap-8 wide:p-10">
    <Quote aria-hidden strokeWidth={1} className="absolute -top-5 right-4 size-36 text-brand/15" />
    <span
      aria-hidden
      className="lp-deep grid size-20 shrink-0 place-items-center rounded-full font-semibold text-3xl text-white wide:size-28"
    >
      {FOUNDER.initials}
    </span>
    <div className="relative">
      <blockquote className="text-pretty font-medium text-xl wide:text-2xl">“{FOUNDER.quote}”</blockquote>
      <figcaption className="mt-3 text-soft">
        <b className="font-semibold text-ink">{FOUNDER.name}</b> · CEO & Founder
      </figcaption>
    </div>
  </figure>
);
