/*
 * Tells sighted people and screen readers alike that detection is running.
 */
import { Spinner } from '../../kit/Spinner.tsx';

export const Finding = () => (
  <span role="status" className="flex shrink-0 items-center gap-1.5">
    <Spinner dark className="size-4" />
    Finding operator...
  </span>
);
