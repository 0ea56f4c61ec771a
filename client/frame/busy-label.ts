// What the screen says while a call runs that the person waits for.

/** Actions that never cover the screen, whichever module they belong to. */
export const quietActions: ReadonlySet<string> = new Set([
  'session',
  'logout',
  'order_status',
  'qr_status',
  'ping',
  'version',
  'pay_status',
  'pay_methods',
  'plans',
  'roffer',
  'dth_plans',
  'dth_offers',
  'dth_info',
  'dth_refresh',
  'detect_operator',
  'operators',
  'quote',
  'poll',
  'notif_audience',
  'billers',
  'list_items',
  'form',
  'shops',
]);

/**
 * A condition that is left out holds for every call. Both patterns are looked for anywhere in the
 * action, while `action` must equal it.
 */
type Rule = { modules?: string[]; action?: string; with?: RegExp; without?: RegExp; label: string };

/**
 * `bill_fetch` matches through `fetch`, so the bbps rule passes it by. No later rule takes it
 * either, and it ends as "Loading".
 */
const LOOKING_UP = /list|plans|operators|options|browse|history|fetch|circle|detect|offers/;

/** The first rule that holds decides. */
const RULES: Rule[] = [
  { modules: ['bbps'], without: LOOKING_UP, label: 'Processing your bill payment' },
  { modules: ['recharge'], without: LOOKING_UP, label: 'Processing your recharge' },
  { modules: ['mkbill'], action: 'pay', label: 'Processing your bill payment' },
  { modules: ['shop'], action: 'go', label: 'Opening the shop' },
  {
    modules: ['pan', 'nsdl', 'utipan', 'tokens'],
    without: /list|history|status|options|get|track|receipt|price|rates/,
    label: 'Submitting your PAN request',
  },
  {
    modules: ['wallet', 'addmoney'],
    with: /create|add|pay|transfer|request/,
    label: 'Processing your payment',
  },
  { modules: ['auth'], with: /login|otp|verify|register|forgot|reset|password/, label: 'Please wait' },
  {
    with: /submit|save|create|add|update|apply|send|confirm|pay|buy|book|withdraw|transfer|settle|verify/,
    label: 'Processing, please wait',
  },
];

/**
 * A missing `without` gives undefined, which the negation turns into true.
 */
const holds = (rule: Rule, module: string, action: string) =>
  (rule.modules?.includes(module) ?? true) &&
  (rule.action === undefined || rule.action === action) &&
  (rule.with?.test(action) ?? true) &&
  !rule.without?.test(action);

/**
 * Order matters: wallet's `payout_request` also fits the last, general rule, so the narrower ones
 * must stay before it. With mkbill, `pay_again` is not equal to `pay` and falls through to that
 * general rule. Quiet actions are not looked up here and get a label as well.
 */
export const busyLabel = (module: string, action: string): string =>
  RULES.find((rule) => holds(rule, module, action))?.label ?? 'Loading';
