/*
 * Builds the public front page in two stages. The hero, ticker and figures are drawn first, and
 * Below, which holds all the other sections, follows in a deferred render so that it does not hold
 * up the first screen. The module variable drawn remembers across visits that the page has been
 * shown, and a later visit then draws both stages together. Sections with an id, such as about,
 * why, reviews and contact, can be jumped to, so a renamed id breaks whatever points at it.
 */
import { useDeferredValue, useEffect } from 'react';
import { Link } from 'react-router';
import { PRODUCT } from '../frame/product.ts';
import { buttonLook } from '../kit/Button.tsx';
import { AboutPillars, AboutStory, FounderQuote, WhyJoinCards } from './AboutBlocks.tsx';
import { AndroidLink } from './AndroidLink.tsx';
import { AppBand } from './AppBand.tsx';
import { CardGrid, ItemCard } from './Cards.tsx';
import { ContactBlock } from './ContactBlock.tsx';
import { Heading } from './Heading.tsx';
import { Developers } from './landing/Developers.tsx';
import { Hero } from './landing/Hero.tsx';
import { ReviewCarousel } from './landing/ReviewCarousel.tsx';
import { Roles } from './landing/Roles.tsx';
import { Safety } from './landing/Safety.tsx';
import { Services } from './landing/Services.tsx';
import { Steps } from './landing/Steps.tsx';
import { Team } from './landing/Team.tsx';
import { Ticker } from './landing/Ticker.tsx';
import { FEATURES, QUESTIONS, STATS } from './page-content.ts';
import { Questions } from './Questions.tsx';
import { Stats } from './Stats.tsx';
import { INVITATION } from './site-content.ts';
import { useReveal } from './useReveal.ts';
import './landing.css';

/**
 * Kept outside the component because state would be lost when the visitor moves to another page.
 * It lasts until the site is loaded afresh.
 */
let drawn = false;

/** What a shopkeeper sees before he registers. */
export default function LandingPage() {
  const root = useReveal();
  // The first screen does not wait until everything below it is drawn. Who comes back may have been farther down.
  const below = useDeferredValue(true, drawn);
  // Set in an effect, after the first commit. On the first visit useDeferredValue thus starts from
  // false and React renders again with true; on the next one it starts from true and Below is
  // there at once, at full page height.
  useEffect(() => {
    drawn = true;
  }, []);
  return (
    <div ref={root} className="lp-page">
      <Hero />
      <div className="mt-10 grid grid-cols-1 gap-6">
        <Ticker />
        <Stats of={STATS} />
      </div>
      {below && <Below />}
    </div>
  );
}

/**
 * Has a reveal root of its own because it can join the page later than the outer div. The class
 * "contents" takes its div out of the layout, so the sections are laid out as if they were direct
 * children of the page. The feature cards pass place % 3, which restarts the reveal in each row of
 * three: the fifth card, at index 4, gets 1 and not 4.
 */
function Below() {
  const root = useReveal();
  return (
    <div ref={root} className="contents">
      <section id="about" className="lp-section">
        <AboutStory more />
        <AboutPillars />
      </section>
      <Services />
      <Steps />
      <Team />
      <section className="lp-section">
        <Heading eyebrow={`Why ${PRODUCT}`} title="Built for speed," end="trust and growth" />
        <CardGrid columns={6}>
          {FEATURES.map((feature, place) => (
            <ItemCard key={feature.title} item={feature} place={place % 3} />
          ))}
        </CardGrid>
      </section>
      <Safety />
      <Developers />
      <Roles />
      <section id="why" className="lp-section">
        <Heading eyebrow="Why join us" title="Grow your business" end="with a partner you can trust">
          {PRODUCT} brings new customers through your door and keeps the ones that you have.
        </Heading>
        <WhyJoinCards />
      </section>
      <section id="reviews" className="lp-section">
        <Heading eyebrow="Testimonials" title="Loved by" end="retailers and distributors">
          What work with {PRODUCT} is like at the counter and in a team.
        </Heading>
        <FounderQuote />
        <ReviewCarousel />
      </section>
      <section className="lp-section">
        <Heading centred eyebrow="Questions" title="Things people ask" end="before they join" />
        <Questions of={QUESTIONS} />
      </section>
      <AppBand />
      <section id="contact" className="lp-section">
        <Heading eyebrow="Contact" title="We are" end="one message away">
          Call, chat or write to us. Our team answers every day.
        </Heading>
        <ContactBlock />
      </section>
      <Closing />
    </div>
  );
}

/**
 * Unlike the shared CallToAction, this ending offers login to those who already have an account,
 * and the download, which drops out by itself where android_app is not set.
 */
const Closing = () => (
  <section className="lp-section lp-rv justify-items-center gap-0 rounded-sheet bg-brand-tint px-5 py-10 text-center wide:py-14">
    <h2 className="lp-title text-balance font-semibold">Ready to grow your business?</h2>
    <p className="mt-3 max-w-140 text-pretty text-lg text-soft">{INVITATION}</p>
    <div className="mt-6 grid w-full gap-3 wide:flex wide:flex-wrap wide:justify-center">
      <Link to="/register" className={buttonLook({ size: 'large' })}>
        Create free account
      </Link>
      <Link to="/login" className={buttonLook({ kind: 'plain', size: 'large' })}>
        I already have an account
      </Link>
      <AndroidLink kind="quiet">Download Android app (APK)</AndroidLink>
    </div>
  </section>
);
