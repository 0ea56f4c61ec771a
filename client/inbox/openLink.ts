import type { NavigateFunction } from 'react-router';
import { openPaymentPage } from '../frame/payment-page.ts';

/** Opens what a message points to: a page of the app, or one outside. */
export function openLink(link: string, navigate: NavigateFunction) {
  if (/^https:\/\//i.test(link)) openPaymentPage(link);
  else if (link) navigate(link);
}
