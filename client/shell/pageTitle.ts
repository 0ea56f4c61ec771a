/*
 * Finds the heading of a user page in two stages. Recharge, bills, reports and wallet are settled
 * or adjusted first, by their parameters; whatever is left is scored against the menu catalogue
 * and then against the fixed prefixes, and the highest score wins.
 */
import type { BillWords } from '../../contract/bills.ts';
import { PRODUCT } from '../frame/product.ts';
import { menuCatalogue } from '../menu.ts';

const billCategoryLabels: BillWords = {
  ELECTRICITY: 'Electricity',
  FASTAG: 'FASTag',
  LPGCYLINDER: 'LPG Gas',
  POSTPAID: 'Postpaid',
  LOANPAY: 'Loan EMI',
  INSURANCEPAY: 'Insurance Premium',
  BROADBAND: 'Broadband',
  CREDITCARD: 'Credit Card',
  GAS: 'LPG Gas',
  LOAN: 'Loan EMI',
};

const fixedTitles: ReadonlyArray<readonly [prefix: string, title: string]> = [
  ['/user/more', 'More'],
  ['/user/api-docs', 'API documentation'],
  ['/user/invoice', 'Invoice'],
  ['/user/profile', 'My Profile'],
  ['/user/plan', 'Plan & Rates'],
  ['/user/notifications', 'Notifications'],
  ['/user/refer', 'Refer & Earn'],
  ['/user/reports', 'History'],
];

/** The heading of a user page: the catalogue's closest entry, unless the page has a title of its own. */
export function pageTitle(path: string, query: string): string {
  const given = new URLSearchParams(query);
  // Recharge without a type counts as mobile, so that a catalogue entry asking for that parameter
  // can match.
  if (path === '/user/recharge' && !given.has('t')) given.set('t', 'MOBILE');

  const category = given.get('c');
  if (path === '/user/bills' && category) {
    // Case does not matter: 'gas' finds GAS and gives 'LPG Gas', while an unlisted 'water' gives
    // 'Bill Pay'.
    const key = category.toUpperCase();
    return Object.hasOwn(billCategoryLabels, key) ? billCategoryLabels[key]! : 'Bill Pay';
  }
  if (path === '/user/reports' && !given.get('tab')) return 'History';
  if (path === '/user/wallet') return given.get('tab') === 'add' ? 'Add Money' : 'Wallet';

  let title = PRODUCT;
  let best = 0;
  for (const entry of menuCatalogue) {
    const [page = '', wanted] = entry.to.split('?');
    const parameters = [...new URLSearchParams(wanted)];
    if (!path.startsWith(page) || parameters.some(([name, value]) => given.get(name) !== value)) continue;
    // One more character of path outweighs up to nine parameters; among equal paths, more matched
    // parameters win. On a tie the earlier entry stays.
    const score = 10 * page.length + parameters.length;
    if (score > best) [title, best] = [entry.n, score];
  }
  for (const [prefix, fixed] of fixedTitles) {
    const score = 10 * prefix.length;
    // Here a tie goes to the fixed title: '/user/profile' scores 130 and replaces a plain entry of
    // 130, but not one with a matched parameter at 131.
    if (path.startsWith(prefix) && score >= best) [title, best] = [fixed, score];
  }
  return title;
}
