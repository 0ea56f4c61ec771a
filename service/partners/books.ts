import { order_rules, type Rule } from '../money/books.ts';
import { AGENTS } from '../uti/psa/partner-agents.ts';

/** A partner's other orders stand in the tables of the rooms that sell them, under those rooms' rules. */
export const PARTNER_RULES: Rule[] = order_rules(AGENTS);
