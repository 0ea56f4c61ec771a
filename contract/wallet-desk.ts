// What the office reads about the wallets. Amounts are rupees with two decimals, as text.

export type LedgerEntry = {
  id: number;
  date_time: string;
  user: string;
  owner_name: string | null;
  mode: string;
  /** The other side; of a top-up, its gateway. */
  bank: string;
  type: 'credit' | 'debit';
  amount: string;
  /** The whole wallet after the entry. */
  balance: string | null;
  reference: string;
  orderid: string | null;
  remark: string | null;
  status: string;
};

/** What came in and went out with success, and how many entries of any status there are. */
export type Flow = { credit: string; debit: string; n: number };

type Unsettled = { pending_n: number; pending_amt: string; failed_n: number };

/** Stands for the gateway of money that the office put in. */
export const OFFICE_LOAD = 'PORTAL';

export type GatewayFlow = Unsettled & {
  gateway: string;
  n: number;
  ok_n: number;
  ok_amt: string;
  users: number;
};

export type UserFlow = Flow & { username: string; owner_name: string | null; last_at: string };

export type LedgerReport = {
  totals: Flow & Unsettled & { credit_n: number; debit_n: number; users: number; failed_amt: string };
  modes: string[];
  gateways: string[];
  by_day: Array<Flow & { day: string }>;
  by_gateway: GatewayFlow[];
  by_mode: Array<Flow & { mode: string }>;
  by_user: UserFlow[];
  rows: LedgerEntry[];
  /** More entries match than are listed. */
  capped: boolean;
};

export type AddMoneyInvoice = Record<
  'invoice_no' | 'date_time' | 'gateway' | 'reference' | 'orderid' | 'opening' | 'amount' | 'closing',
  string
> & {
  site: Record<'name' | 'logo' | 'email' | 'mobile', string>;
  user: Record<'name' | 'shop' | 'id' | 'mobile' | 'address', string>;
};

export type WaitingTopUp = Pick<
  LedgerEntry,
  'id' | 'date_time' | 'user' | 'owner_name' | 'orderid' | 'amount'
> & {
  gateway: string;
  age_min: number;
};

/** `amount` left the wallet and `payout_amt` goes to the bank. Once it is paid, `reference` is the bank's UTR. */
export type Payout = Omit<LedgerEntry, 'mode' | 'type' | 'balance'> & {
  payout_amt: string | null;
  beneficiary_name: string;
  ifsc: string;
};
