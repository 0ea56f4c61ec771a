import type { NavigateFunction } from 'react-router';
import { scrollBehavior } from '../frame/motion.ts';
import type { SectionId } from './site-content.ts';

const PAGE_READY = 380;
const GIVE_UP = 4_000;

const show = (id: string) => {
  const section = document.getElementById(id);
  section?.scrollIntoView({ behavior: scrollBehavior() });
  return section !== null;
};

/** Brings a section of the landing page into view, from whichever page. */
export function scrollToSection(id: SectionId, onLanding: boolean, navigate: NavigateFunction) {
  if (onLanding) return void show(id);
  navigate('/');
  const start = Date.now();
  // On a slow connection the landing page itself has yet to arrive.
  const look = () => {
    if (!show(id) && Date.now() - start < GIVE_UP) setTimeout(look, 120);
  };
  setTimeout(look, PAGE_READY);
}
