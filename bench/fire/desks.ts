// The office has two desks, and they always act at once.

import type { OrderState } from '../../service/money/order-kind.ts';
import type { Envelope } from '../../test/world.ts';
import { at_once, Refused } from './tries.ts';

export type Action = [name: string, fields: object];

/** The end that a desk gives to an order. */
type Decision = {
  to: OrderState;
  action: Action;
  /** The order's provider may still prove it wrong. */
  provisional?: boolean;
};

export function open_desks(act: (...action: Action) => Promise<Envelope>, told: Map<string, OrderState>) {
  /** The ends that orders have from the office: one, or more where its desks did not hear who won. */
  const rulings = new Map<string, OrderState[]>();
  /** The names of the actions that were obeyed. */
  const decided: string[] = [];
  const decided_twice: string[] = [];
  /** Why others were not. */
  const unheeded: string[] = [];

  /** Gives which of the desks were obeyed, and how many heard what became of their action. */
  async function at_two_desks(actions: [Action, Action]) {
    const answers = await at_once(2, async (desk) => {
      const action = actions[desk]!;
      const { status, message, http } = await act(...action);
      if (http >= 500) throw new Refused(message);
      const is_obeyed = status && !/already/i.test(message);
      if (is_obeyed) decided.push(action[0]);
      else unheeded.push(`${action[0]}: ${message}`);
      return is_obeyed ? [desk] : [];
    });
    return { obeyed: answers.flat(), heard: answers.length };
  }

  /** The desks decide an order, mostly against each other: at most one may be obeyed. */
  async function decide(order_id: string, decisions: [Decision, Decision]): Promise<void> {
    const [one, other] = decisions;
    const before = rulings.get(order_id) ?? [];
    rulings.set(order_id, [...before, one.to, other.to]);
    if (told.has(order_id)) told.set(order_id, 'pending');

    const { obeyed, heard } = await at_two_desks([one.action, other.action]);
    if (obeyed.length > 1) decided_twice.push(order_id);
    if (obeyed.length > 0) {
      const { to, provisional } = decisions[obeyed[0]!]!;
      rulings.set(order_id, [to]);
      if (!provisional) told.set(order_id, to);
    } else if (heard === 2) rulings.set(order_id, before);
  }

  return { rulings, decided, decided_twice, unheeded, at_two_desks, decide };
}
