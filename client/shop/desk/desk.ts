import type { ShopState } from '../../../contract/shop-desk.ts';
import { UP_TYPES } from '../../../contract/shop-split.ts';
import { dateText } from '../../kit/format.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/** What every tab of the office's screen is given. */
export interface Desk {
  state: ShopState;
  /** Runs a changing action, brings the state up to date, and gives the action's message. */
  change: (action: string, params: object) => Promise<string>;
}

export const read = <Results>(action: string, params: object = {}) =>
  callAdmin<Results>(action, { ...params, _quiet: true });

export const lastRead = (at: string) => dateText(at) || 'never';

const UP_LABELS = {
  distributor: 'Distributor',
  supdistributor: 'Super distributor',
  wluser: 'White label',
  apipartner: 'API partner',
};

export const UP_LINE = UP_TYPES.map((usertype) => ({ usertype, label: UP_LABELS[usertype] }));
