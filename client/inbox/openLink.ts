import type { NavigateFunction } from 'react-router';
import type { InboxMessage } from '../../contract/inbox.ts';
import { openPaymentPage } from '../frame/payment-page.ts';

/** Money names no order, but the wallet of its day does: the list of all histories would let somebody look for it. */
export const linkOf = ({ kind, link, created_at }: InboxMessage) =>
  kind === 'money' && link === '/user/reports' ? `${link}?tab=wallet&day=${created_at.slice(0, 10)}` : link;

/** Opens what a message points to: a page of the app, or one outside. */
export function openLink(link: string, navigate: NavigateFunction) {
  if (/^https:\/\//i.test(link)) openPaymentPage(link);
  else if (link) navigate(link);
}
