// What the console tells about recharge and bill orders.

/** One order of the list. Staff get neither the money behind the amount nor the provider. */
export type DeskOrder = {
  id: number;
  order_id: string;
  username: string | null;
  owner_name: string | null;
  mobile_no: string | null;
  /** "05-Jan-2026 03:04:05 PM" */
  date_time: string;
  number: string;
  customername: string;
  operator: string;
  operator_type: string;
  operator_id: string;
  amount: string;
  txn_id: string;
  ref_id: string;
  remark: string;
  status: string;
  /** "Yes" waits for a decision, "Success" was accepted, "Rejected" was not. */
  is_dispute: string;
  /** 1 while only the office looks after an open dispute: its provider could not be told, or did not take it. */
  dispute_untaken: number;
  /** 1 when the customer has the code that was sold, which nobody can take back. */
  has_code: number;
  api_id?: number | null;
  api_name?: string | null;
  debit_amt?: string;
  profit?: string;
  balance?: string;
};

/** Totals over everything that a filter finds, in rupees. */
export type DeskTotals = { success: string; pending: string; failed: string; profit?: string };

/** How many orders those are. */
export type DeskCounts = Record<'success' | 'pending' | 'failed', number>;

/** Something that happened to an order, with its time as "2026-01-05 15:04:05". */
export type OrderEvent = { at: string } & (
  | {
      kind: 'money';
      side: 'debit' | 'credit';
      username: string;
      /** A margin of somebody above the seller. */
      commission: boolean;
      amount: string;
      balance: string | null;
    }
  | {
      kind: 'call';
      /** When its provider got the order. `at` is when an answer came, or the wait for one was over. */
      since: string;
      what: 'Recharge' | 'Status' | 'Dispute';
      provider: string;
      /** The provider's own word for the state, and its message; empty when its answer could not be read. */
      word: string;
      message: string;
      sent: string;
      came: string;
    }
  /** Unless it is proven, anybody may have sent it in the provider's name. */
  | { kind: 'callback'; provider: string; came: string; proven: boolean }
  /** The order went to another provider: because the first one refused, or by an administrator's hand. Or it had waited there. */
  | { kind: 'moved'; provider: string; why: 'backup' | 'resend' }
  | { kind: 'decision'; action: string; by: string; words: string }
);

export type OrderLogs = {
  order_id: string;
  request: string;
  response: string;
  events: OrderEvent[];
  /** While the order waits, the scheduled check asks its provider. Otherwise somebody may have to decide. */
  asked_again: boolean;
  /** No run of the scheduler has looked at pending orders for some time. */
  scheduler_silent: boolean;
  /** An older portal on the same database sold it, and alone knows whether it was delivered. */
  of_older_portal?: boolean;
};

export type ResendOptions = {
  apis: Array<{ api_id: number; name: string; code: string }>;
  never_sent: boolean;
  /** Why the order cannot be sent again; empty when it can. */
  reason: string;
};
