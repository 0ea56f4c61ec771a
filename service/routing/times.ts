/** How long everybody waits for an order on its way, in seconds. Each has to be longer than those before it together. */
export const WAITS = {
  /** A provider for its answer to an order. A sale makes two attempts at most, each with a login where one is needed. */
  answer: 45,
  /** One attempt with its login: until then its own provider's report or answer about it would come too early. */
  attempt: 90,
  /** Main provider and backup: until then nobody else asks about the order or decides it. */
  sale: 120,
  /** The same with room for a slow settlement: from then on reports and the scheduled check end it. */
  settlement: 300,
} as const;
