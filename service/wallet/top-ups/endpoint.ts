/*
 * Ties the action names that clients send to the functions that answer them, in one table for each
 * address. Actions that may end in a credit are wrapped, so that the `after_credit` given when the
 * table is built reaches them; the rest stand as they are.
 */
import type { Actions } from '../../frame/endpoint.ts';
import type { AfterCredit } from './credit.ts';
import { add_money_status, gw_status, order_status, tez_status } from './follow.ts';
import { history, pending } from './lists.ts';
import { razorpay_verify } from './razorpay-finish.ts';
import { rzp_cb, rzp_page } from './razorpay-page.ts';
import {
  add_money_config,
  add_money_create,
  atm_create,
  gw_create,
  razorpay_create,
  tez_create,
} from './start.ts';

export const addmoney_actions = (after_credit: AfterCredit): Actions => ({
  atm_create,
  gw_create,
  // Left unwrapped, the handler would not get `after_credit`.
  gw_status: () => gw_status(after_credit),
  history,
  order_status: () => order_status(after_credit),
  pending,
  razorpay_create,
  razorpay_verify: () => razorpay_verify(after_credit),
  rzp_cb: () => rzp_cb(after_credit),
  rzp_page,
  tez_create,
  tez_status: () => tez_status(after_credit),
});

/** The oldest actions of top-ups, which clients know at the wallet's address. */
export const add_money_actions = (after_credit: AfterCredit): Actions => ({
  add_money_config,
  add_money_create,
  add_money_status: () => add_money_status(after_credit),
});
