// What every payment gateway has: orders that stay open until somebody pays them or lets them fail.

import { randomInt } from 'node:crypto';
import type { Company } from '../company.ts';
import { button, buttons, live, safe, stand_in_page, state, time } from '../html.ts';
import { type Answer, type Fields, json, redirect, refuse, type Visit } from '../visit.ts';
import type { World } from '../world.ts';

export interface Attempt {
  result: 'paid' | 'failed';
  method: 'upi' | 'card';
  paise: number;
  /** The bank's number of it. */
  utr: string;
  /** What the merchant has sent back of it, in paise. */
  refunded?: number;
}

export interface Payment {
  /** The merchant's id of the order, and the gateway's own. */
  order: string;
  id: string;
  paise: number;
  /** Where the payer's browser is sent afterwards. */
  back: string;
  notes?: Fields;
  attempts: Attempt[];
  at: string;
}

/** The attempt that counts: nobody pays an order again that is paid. */
export const outcome = (payment: Payment): Attempt | undefined => payment.attempts.at(-1);

export const in_rupees = (paise: number): string => (paise / 100).toFixed(2);

export const in_paise = (rupees = ''): number => Math.round(Number(rupees) * 100) || 0;

export const digits = (count: number): string => String(randomInt(10 ** (count - 1), 10 ** count));

/** What a payer can press, and the fields that say so. */
const CHOICES: Array<[label: string, fields: Fields]> = [
  ['Pay by UPI', { method: 'upi' }],
  ['Pay by card', { method: 'card' }],
  ['Fail', { result: 'failed' }],
];

const PAYMENT_GUIDE = [
  ['“Pay by UPI”, “Pay by card”', 'pays the order: here, or where the payer is sent'],
  ['“Fail”', 'lets the payment fail'],
  ['no button', 'leaves it waiting'],
] as const;

/** Where gateways differ once somebody has paid. */
interface Habits {
  /** Tells the merchant's server. */
  report?(payment: Payment): Promise<unknown>;
  /** What a program that paid learns beyond the state. */
  proof?(payment: Payment): object;
  /** Sends the browser back; to the order's address when missing. */
  way_back?(payment: Payment): Answer;
}

const MOST_KEPT = 2000;

export class Till {
  readonly #world: World;
  readonly #name: string;
  readonly #label: string;
  readonly #habits: Habits;
  readonly #payments: Payment[];

  constructor(world: World, name: string, label: string, habits: Habits = {}) {
    this.#world = world;
    this.#name = name;
    this.#label = label;
    this.#habits = habits;
    this.#payments = world.kept<Payment[]>(`${name}-payments`, () => []);
  }

  open(order: Pick<Payment, 'order' | 'paise'> & Partial<Payment>): Payment {
    const payment = { id: digits(12), back: '', ...order, attempts: [], at: new Date().toISOString() };
    this.#payments.unshift(payment);
    this.#payments.splice(MOST_KEPT);
    return payment;
  }

  find(id = ''): Payment | undefined {
    return this.#payments.find((payment) => payment.order === id || payment.id === id);
  }

  page_of({ id }: Payment): string {
    return `${this.#world.url}/${this.#name}/pay/${id}`;
  }

  /** A person pays or fails. The gateway's own report comes a moment later, as real ones do. */
  pay_by_hand(payment: Payment, fields: Fields): void {
    this.#attempt(payment, fields);
    this.#world.later(1, () => this.#habits.report?.(payment));
  }

  /** The gateway as a company of the outside world. */
  company(own: Partial<Company> & Pick<Company, 'answer'>): Company {
    return {
      name: this.#name,
      label: this.#label,
      serves: 'Add Money',
      guide: PAYMENT_GUIDE,
      panel: (about) => this.#panel(about),
      ...own,
      page: (visit) => this.#page(visit) ?? own.page?.(visit),
      controls: { ...own.controls, 'POST /pay': (fields) => this.#control(fields) },
    };
  }

  #attempt(payment: Payment, { result, method, amount }: Fields): void {
    if (outcome(payment)?.result === 'paid') return;
    payment.attempts.push({
      result: result === 'failed' ? 'failed' : 'paid',
      method: method === 'card' ? 'card' : 'upi',
      paise: amount ? in_paise(amount) : payment.paise,
      utr: digits(12),
    });
  }

  async #control(fields: Fields): Promise<Answer | undefined> {
    const payment = this.find(fields.order);
    if (!payment) return undefined;
    this.#attempt(payment, fields);
    if (fields.report !== '0') await this.#habits.report?.(payment);
    const { order, id } = payment;
    return json({ order, id, result: outcome(payment)?.result, ...this.#habits.proof?.(payment) });
  }

  #page({ method, path, fields }: Visit): Answer | undefined {
    if (!path.startsWith('pay/')) return undefined;
    const payment = this.find(path.slice('pay/'.length));
    if (!payment) return refuse('No such payment', 404);
    const amount = `<p class="code">₹${in_rupees(payment.paise)}</p><p class="text">Order ${safe(payment.order)}</p>`;
    if (method === 'GET') {
      const choices = CHOICES.map(([label, choice]) => button(label, this.page_of(payment), choice));
      const leave = payment.back && `<a href="${safe(payment.back)}">Go back without paying</a>`;
      return stand_in_page(this.#label, amount + buttons(...choices) + leave);
    }
    this.pay_by_hand(payment, fields);
    if (!payment.back) return stand_in_page(this.#label, `${amount}<p>Done. You can go back to the app.</p>`);
    return this.#habits.way_back?.(payment) ?? redirect(payment.back);
  }

  #panel(about: string): string {
    const shown = this.#payments.filter(({ order, id }) => `${order} ${id}`.includes(about)).slice(0, 20);
    return live(`${this.#name}-payments`, shown.map(payment_item), 'No payment yet.');
  }
}

const LOOKS = { open: 'wait', paid: 'ok', failed: 'bad' } as const;

function payment_item(payment: Payment): string {
  const { order, paise, at } = payment;
  const word = outcome(payment)?.result ?? 'open';
  const choices = CHOICES.map(([label, choice]) => button(label, '/pay', { order: payment.id, ...choice }));
  return `<li><p class="head"><span class="amount">₹${in_rupees(paise)}</span>${state(LOOKS[word], word)}${time(at)}</p>
    <p class="text">Order ${safe(order)}</p>${word === 'paid' ? '' : buttons(...choices)}</li>`;
}

/** A page that posts these fields at once, as gateways send a browser back. */
export function posted_back(address: string, fields: Fields): Answer {
  return stand_in_page(
    'Going back',
    `${button('Go back', address, fields)}<script>document.forms[0].submit()</script>`,
  );
}
