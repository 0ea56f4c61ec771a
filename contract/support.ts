/** Of a member's message to the office, in UTF-8 bytes. */
export const LONGEST_QUERY = 1000;
