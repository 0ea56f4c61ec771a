import type { ServiceKey } from '../../contract/services.ts';
import type { Simulators } from '../../simulators/main.ts';
import type { DemoAccount } from './accounts.ts';

/**
 * What `demo.json` tells about the world of a demo. A room adds a field to it, or to `DemoAccount`, from its own
 * file: `declare module '../part.ts' { interface DemoFacts { shop_hook?: string } }`.
 */
export interface DemoFacts {
  accounts: DemoAccount[];
}

/** A new demo, after its accounts, plans and sites were made. */
export type NewDemo = {
  /** The service's address. Nothing answers there yet. */
  url: string;
  /** These answer already. */
  simulators: Simulators;
  facts: DemoFacts;
  /** An account's entry in `demo.json`. */
  account(username: string): DemoAccount;
};

/** What one room brings to a demo, and so to the world of every test. */
export type DemoPart = {
  /** Switched on. */
  services?: ServiceKey[];
  /** Keys for `local.json`, written at every start. The companies' addresses get there by themselves. */
  settings?: Record<string, unknown>;
  /** Rows and private files, made once. It runs like a request, so the room's own functions can do the work. */
  fill?(demo: NewDemo): Promise<void>;
};
