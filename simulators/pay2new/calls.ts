import { type Answer, json, type Visit } from '../visit.ts';

/** Some of Pay2New's calls, by their paths below "/apis/". */
export type Calls = Record<string, (visit: Visit, outlet: string) => Answer>;

export const refusal = (message: string, errors?: object): Answer => json({ status: 2, message, errors });
