/** Of a member's message to the office, in UTF-8 bytes. */
export const LONGEST_QUERY = 1000;

/** Where a member reads what has become of his queries. */
export const SUPPORT_PAGE = '/user/support';
