/*
 * Lays out the public page that presents the business, from top to bottom: a hero, the story, key
 * figures, values, pillars, the founder's words, reasons to join, the app band and a closing
 * invitation. The page holds no state and fetches nothing itself; its figures and values come from
 * the page-content lists, and the remaining wording sits here or in the blocks it places. The
 * order of the elements is the order on screen, so moving a section means moving its JSX.
 */
import { Store } from 'lucide-react';
import { PRODUCT } from '../frame/product.ts';
import { AboutPillars, AboutStory, FounderQuote, WhyJoinCards } from './AboutBlocks.tsx';
import { AppBand } from './AppBand.tsx';
import { CallToAction } from './CallToAction.tsx';
import { CardGrid, ItemCard } from './Cards.tsx';
import { Heading } from './Heading.tsx';
import { PageHero } from './PageHero.tsx';
import { ABOUT_FIGURES, VALUES } from './page-content.ts';
import { Stats } from './Stats.tsx';
import { useReveal } from './useReveal.ts';
import './landing.css';

export default function AboutPage() {
  // The ref has to sit on the outermost div, so that the sections marked lp-rv, also those inside
  // imported blocks, lie within the element that useReveal is given.
  const root = useReveal();
  return (
    <div ref={root} className="lp-page">
      <PageHero
        crumb="About us"
        eyebrow="About us"
        icon={Store}
        title={
          <>
            The digital partner <span className="text-brand">behind your counter</span>
          </>
        }
        sub={`${PRODUCT} is a portal created by industry experts for B2B2C services.`}
      />
      <section className="lp-section">
        <AboutStory />
      </section>
      <section className="lp-section">
        <Stats of={ABOUT_FIGURES} />
      </section>
      <section className="lp-section">
        <Heading eyebrow="What drives us" title="Built on" end="trust, speed and care" />
        <CardGrid columns={3}>
          {VALUES.map((value, place) => (
            <ItemCard key={value.title} item={value} place={place} />
          ))}
        </CardGrid>
      </section>
      <section className="lp-section">
        <Heading eyebrow="What we offer" title="Everything a growing business" end="needs from one partner" />
        <AboutPillars />
      </section>
      <section className="lp-section">
        <Heading eyebrow="From the founder" title="A message from" end="our CEO" />
        <FounderQuote />
      </section>
      <section className="lp-section">
        <Heading eyebrow="Why join us" title="Reasons to" end="build your business with us" />
        <WhyJoinCards />
      </section>
      <AppBand />
      <div className="lp-section">
        <CallToAction />
      </div>
    </div>
  );
}
