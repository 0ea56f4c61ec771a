/** True when the person does not want things to move. */
export const prefersReducedMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** How a page scrolls by itself: a script's own "smooth" takes no notice of that wish. */
export const scrollBehavior = (): ScrollBehavior => (prefersReducedMotion() ? 'auto' : 'smooth');
