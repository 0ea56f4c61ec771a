/*
 * Steps through HERO_WORDS on a timer and shows the word at the current index.
 */
import { useEffect, useState } from 'react';
import { prefersReducedMotion } from '../../frame/motion.ts';
import { HERO_WORDS } from '../page-content.ts';

const EVERY = 2_300;

/** What the counter offers, one word after the other. */
export function HeroWord() {
  const [at, setAt] = useState(0);
  useEffect(() => {
    // With reduced motion no timer is set, and the first word stays.
    if (prefersReducedMotion()) return;
    const timer = setInterval(() => {
      // A hidden tab skips the step but keeps the timer. The remainder leads from the last word
      // back to index 0.
      if (!document.hidden) setAt((before) => (before + 1) % HERO_WORDS.length);
    }, EVERY);
    return () => clearInterval(timer);
  }, []);
  // The new key makes React mount a fresh span for each word, so a CSS animation on it starts
  // again.
  return (
    <span key={at} className="lp-word inline-block whitespace-nowrap text-brand">
      {HERO_WORDS[at]}
    </span>
  );
}
