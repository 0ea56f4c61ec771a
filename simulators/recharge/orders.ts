import { type Outcome, outcome_of_number } from '../outcomes.ts';
import type { Answer, Visit } from '../visit.ts';
import { Recent } from '../world.ts';
import { write_answer } from './languages.ts';

export type OrderState = 'SUCCESS' | 'PENDING' | 'FAILED';

/** How the page's buttons, and tests, name the end that an order is to have. */
export const ENDS = new Map<string | undefined, OrderState>([
  ['success', 'SUCCESS'],
  ['failed', 'FAILED'],
  ['pending', 'PENDING'],
]);

/** One order at one provider under one operator code. */
export interface Order {
  provider: string;
  order: string;
  number: string;
  amount: string;
  operator: string;
  txid: string;
  opid: string;
  state: OrderState;
  /** What a pending order turns into. */
  later: OrderState | undefined;
  /** How often the order call arrived: more than once means that somebody pays twice. */
  calls: number;
  at: string;
  /** What the service said to the last callback. */
  callback: string;
  /** A number that never gets a readable answer does not get one to a status check either. */
  mute: Outcome | undefined;
}

interface Plan {
  state: OrderState;
  later?: OrderState;
  reports?: number;
  manner?: Outcome;
}

const PLANS: Record<Outcome, Plan> = {
  success: { state: 'SUCCESS' },
  refused: { state: 'FAILED' },
  'refused-first': { state: 'FAILED' },
  pending: { state: 'PENDING', later: 'SUCCESS', reports: 1 },
  'pending-failed': { state: 'PENDING', later: 'FAILED', reports: 1 },
  twice: { state: 'PENDING', later: 'SUCCESS', reports: 2 },
  silent: { state: 'SUCCESS', manner: 'silent' },
  rubbish: { state: 'SUCCESS', manner: 'rubbish' },
  html: { state: 'SUCCESS', manner: 'html' },
  'cut-off': { state: 'SUCCESS', manner: 'cut-off' },
  'broken-down': { state: 'SUCCESS', manner: 'broken-down' },
  'timed-out': { state: 'SUCCESS', manner: 'timed-out' },
  notice: { state: 'SUCCESS', manner: 'notice' },
  late: { state: 'SUCCESS', manner: 'late' },
};

export const ORDER_MESSAGES: Record<OrderState, string> = {
  SUCCESS: 'Recharge successful',
  PENDING: 'Request accepted',
  FAILED: 'Refused by the operator',
};

const ORDERS_KEPT = 50_000;

const was_answered = ({ txid, order }: Record<string, string>) => Boolean(txid) && txid !== order;

/** The providers one, two and three: their orders end alike, only their languages differ. */
export class RechargeProviders {
  readonly shown = new Recent<Order>(ORDERS_KEPT);
  /** By order id, the attempts in the order in which they came. */
  readonly #orders = new Map<string, Order[]>();
  readonly #report: (order: Order, times: number) => void;
  #count = 0;

  /** `report` is told how often a pending order will be called back. */
  constructor(report: (order: Order, times: number) => void) {
    this.#report = report;
  }

  recharge(provider: string, { fields, choice }: Visit): Answer {
    const missing = ['key', 'number', 'amount', 'operator', 'order'].find((name) => !fields[name]);
    if (missing) {
      return write_answer(provider, fields.format, { status: 'FAILED', message: `Missing ${missing}` });
    }
    const order = this.#open(provider, fields);
    order.calls += 1;
    const plan = this.#decide(order, choice);
    if (plan.reports) this.#report(order, plan.reports);
    return this.#tell(order, fields.format, plan.manner);
  }

  status(provider: string, { fields, choice }: Visit): Answer {
    const order = this.find(provider, fields.order ?? '') ?? this.#recall(provider, fields);
    if (!order) {
      // Without a transaction id from here the order never arrived, so nothing was sold.
      const status = was_answered(fields) ? 'UNKNOWN' : 'FAILED';
      return write_answer(provider, fields.format, { status, message: 'No such order' });
    }
    const plan = choice && PLANS[choice];
    if (plan?.manner) return this.#tell(order, fields.format, plan.manner);
    this.end(order, plan?.state);
    order.later = plan?.later;
    return this.#tell(order, fields.format, plan ? undefined : order.mute);
  }

  dispute(provider: string, { fields, choice }: Visit): Answer {
    const order = this.find(provider, fields.order ?? '') ?? this.#recall(provider, fields);
    const taken = order?.state === 'SUCCESS' && choice !== 'refused';
    const message = taken ? 'Complaint registered' : order ? 'Complaint refused' : 'No such order';
    return write_answer(provider, fields.format, { status: taken ? 'SUCCESS' : 'FAILED', message });
  }

  find(provider: string, order: string) {
    return this.#orders.get(order)?.findLast((attempt) => attempt.provider === provider);
  }

  /** A pending order becomes what it was meant to; `state` makes any order something else. */
  end(order: Order, state = order.later ?? order.state) {
    order.state = state;
    order.later = undefined;
    order.opid = state === 'SUCCESS' ? order.opid || `BR${this.#next_id().slice(-11)}` : '';
  }

  #next_id() {
    this.#count += 1;
    return `${Date.now()}${String(this.#count % 1e5).padStart(5, '0')}`;
  }

  #tell(order: Order, format: string | undefined, manner: Outcome | undefined): Answer {
    const { provider, state: status, txid, opid } = order;
    return {
      ...write_answer(provider, format, { status, txid, opid, message: ORDER_MESSAGES[status] }),
      manner,
    };
  }

  #open(provider: string, fields: Record<string, string>): Order {
    const { order = '', number = '', amount = '', operator = '' } = fields;
    const attempts = this.#orders.get(order) ?? [];
    const known = attempts.find((each) => each.provider === provider && each.operator === operator);
    if (known) return known;
    const fresh: Order = {
      provider,
      order,
      number,
      amount,
      operator,
      txid: this.#next_id(),
      opid: '',
      state: 'PENDING',
      later: undefined,
      calls: 0,
      at: new Date().toISOString(),
      callback: '',
      mute: undefined,
    };
    attempts.push(fresh);
    this.#orders.set(order, attempts);
    if (this.#orders.size > ORDERS_KEPT) this.#orders.delete(this.#orders.keys().next().value!);
    this.shown.add(fresh);
    return fresh;
  }

  #decide(order: Order, choice: Outcome | undefined): Plan {
    let outcome = choice ?? outcome_of_number(order.number);
    const is_first = this.#orders.get(order.order)?.[0] === order;
    if (outcome === 'refused-first' && !is_first) outcome = 'success';
    const plan = PLANS[outcome];
    order.mute = choice || plan.manner === 'late' ? undefined : plan.manner;
    this.end(order, plan.state);
    order.later = plan.later;
    return plan;
  }

  /** After a restart the number still tells what became of an order that was answered before. */
  #recall(provider: string, fields: Record<string, string>) {
    const { order, number = '' } = fields;
    const is_mute = ['silent', 'rubbish'].includes(outcome_of_number(number));
    if (!order || !number || !(is_mute || was_answered(fields))) return undefined;
    const recalled = this.#open(provider, fields);
    this.#decide(recalled, undefined);
    return recalled;
  }
}
