import { error_text } from '../frame/log.ts';

/** What stopped a start or a command: a line for what the operator can mend, a trace for a fault of ours. */
export const words_for = (error: unknown): unknown =>
  ['Error', 'SqlError'].includes((error as Error).name) ? error_text(error) : error;
