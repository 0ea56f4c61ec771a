/** How old a sale is, in seconds, when the next one may act on it. A guarded update stands behind each all the same. */
export const WAITS = {
  /** A provider's time for its answer to an order. */
  answer: 45,
  /** One attempt, with the login that it may take: a report about it would come too early. */
  attempt: 90,
  /** Two attempts, the main provider's and the backup's: nobody else asks about the order yet, or decides it. */
  sale: 120,
  /** The network's time to deliver: a complaint would come too early. */
  delivery: 180,
  /** The sale with logins, a second try and a slow settlement: from then on reports and the scheduled check end it. */
  settlement: 300,
} as const;
