import { ApiException } from './errors.ts';
import { raw_param } from './input.ts';

/**
 * Lets somebody look again at what is rarely meant. It passes with the words that he has read, as long as they still
 * hold.
 */
export function ask_first(doubt: string): void {
  if (doubt && raw_param('sure') !== doubt) throw new ApiException(doubt, 'DOUBT');
}
