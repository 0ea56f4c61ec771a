import { type Answer, type Fields, json, type Visit } from '../visit.ts';

/** Some of Pay2New's calls, by their paths below "/apis/". */
export type Calls = Record<string, (visit: Visit, outlet: string) => Answer>;

export const refusal = (message: string, errors?: object): Answer => json({ status: 2, message, errors });

/** The refusal of a request that lacks one of these fields. */
export function missing_field(fields: Fields, needed: string[]): Answer | undefined {
  const missing = needed.find((name) => !fields[name]);
  return missing
    ? refusal('Validation failed', { [missing]: [`The ${missing} field is required.`] })
    : undefined;
}
