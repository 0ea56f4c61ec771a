import { hostname } from 'node:os';
import { within_limit } from './limits.ts';
import { log } from './log.ts';

const MINUTES = 10;

/** Looks again and again, and says in the log what is wrong, once for all processes of a machine. Gives the end of the watch. */
export function watch(place: string, is_wrong: () => Promise<boolean>, words: string): () => void {
  const look = async () => {
    if ((await is_wrong()) && (await within_limit(`watch:${place}:${hostname()}`, 1, MINUTES * 60)))
      log(place, words);
  };
  const timer = setInterval(() => look().catch((error) => log(place, error)), MINUTES * 60_000);
  return () => clearInterval(timer);
}
