/** Of what belongs to the site at whose address the office has this page open. */
export const ONE_SITE = `Only members on ${location.host} see it; for another site, open this page at its address.`;
