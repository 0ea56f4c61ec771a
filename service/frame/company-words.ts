// What the companies behind us say. The word that they answer with decides about an order; the sentence beside it is
// passed on. Only here is one read for its meaning, and all that it can do is leave an order as it is.

const NAMES = /(?<!\w)(?:pay2new|mobikwik|rechpay|hubble|cuelinks|upigateway|tezgateway|tezexchange)(?!\w)/gi;

/** Customers buy from us: who stands behind a service is not their business. */
export const hide_provider_names = (text: string): string => text.replace(NAMES, 'the service');

/** Our key or our server's address there. */
const ACCESS = /\bapi[ _]?key\b|white ?list|\bip\b.{0,30}\bnot (?:allowed|authori[sz]ed|registered)\b/i;

/** Whole sentences only: "Invalid token quantity" is a customer's reason. */
const TOKEN = /^\W*(?:invalid (?:username or )?token|unauthori[sz]ed)\W*$/i;

/** What no customer can have caused, by whose business it is. */
const OURS = {
  company: /curl error|json response|no token from|login problem/i,
  /** At companies that take each sale from a wallet of ours, a shop would think that its own is empty. */
  wallet: /insufficient (?:\w+ )?(?:balance|fund)|\blow balance|balance is low/i,
  /** At gateways, payers took these for their own account. */
  gateway: /account is not active|merchant (?:is )?not linked|plan (?:has |is )?expired/i,
};

/** Whether a company refuses because of our account there. */
export const is_ours = (said: string, there: keyof typeof OURS = 'wallet'): boolean =>
  [ACCESS, OURS.company, OURS[there]].some((ours) => ours.test(said));

/** Why a company refuses, as everybody outside the office reads it. Its own words stay in the order's row. */
export const company_reason = (said: string, there?: keyof typeof OURS): string =>
  is_ours(said, there) ? 'The service is not available right now.' : hide_provider_names(said);

/**
 * Whether the answer to a question may be about our key or their trouble, and not about the order. One that names the order
 * is about us only where it speaks of our key.
 */
export const may_be_about_us = (said: string, http = 200, names_it = false): boolean =>
  ACCESS.test(said) ||
  (!names_it && ([401, 403, 408, 429].includes(http) || http >= 500 || TOKEN.test(said)));

const FORGOTTEN = /not found|no such|not exist|\bno (?:record|data|transaction)/i;

const TEN_DAYS = 864_000;

/**
 * Whether a later "failed" ends an order, which was sold so many seconds ago. What was delivered is not taken back because
 * a company has forgotten it.
 */
export const failure_counts = (
  order: { delivered: boolean; age: number },
  said: string,
  doubtful = false,
): boolean => !doubtful && !(order.delivered && (FORGOTTEN.test(said) || order.age >= TEN_DAYS));
