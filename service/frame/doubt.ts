import { ApiException } from './errors.ts';
import { raw_param } from './input.ts';

/**
 * Lets somebody look again at what is rarely meant. It passes with the words that he has read, as long as they still
 * hold. A request has room for one such question: two would ask in turns for ever.
 */
export function ask_first(...doubts: string[]): void {
  const doubt = doubts.filter(Boolean).join('\n');
  if (doubt && raw_param('sure') !== doubt) throw new ApiException(doubt, 'DOUBT');
}
