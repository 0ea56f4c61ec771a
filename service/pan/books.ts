/*
 * Joins the order rules of applications and searches into one list.
 */
import { order_rules, type Rule } from '../money/books.ts';
import { SEARCHES } from './find/orders.ts';
import { APPLICATIONS } from './nsdl/orders.ts';

export const PAN_RULES: Rule[] = [...order_rules(APPLICATIONS), ...order_rules(SEARCHES)];
