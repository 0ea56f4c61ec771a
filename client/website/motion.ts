/** True when the person does not want things to move. */
export function prefersReducedMotion(): boolean {
  try {
    return matchMedia('(prefers-reduced-motion: reduce)').matches;
  } catch {
    return false;
  }
}

/** Whether to wait until something is seen before it shows. */
export const revealsOnScroll = () => 'IntersectionObserver' in window && !prefersReducedMotion();
