/** What the site is called where no partner's name stands. */
export const PRODUCT = 'Kavro';
