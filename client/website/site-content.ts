// What the public pages say about the product and the company, whoever's site they stand on.

import { PRODUCT } from '../frame/product.ts';

export const COMPANY = 'KAVRO SERVICES PRIVATE LIMITED';

/** The sections of the landing page, by their ids. */
export const SECTIONS = [
  { id: 'services', label: 'Services' },
  { id: 'about', label: 'About' },
  { id: 'why', label: 'Why us' },
  { id: 'reviews', label: 'Reviews' },
  { id: 'contact', label: 'Contact' },
] as const;

export type SectionId = (typeof SECTIONS)[number]['id'];

export const INVITATION = `Join ${PRODUCT} and earn commission on every recharge, bill and PAN order.`;
