// What the console tells about the catalogue of billers and about MobiKwik, which serves it.

/** One thing that a biller wants to know. */
export type BillerInput = {
  /** Its label. */
  n: string;
  /** Its name when the bill is fetched (empty means "cn") and when it is paid. */
  fk: string;
  pk: string;
  /** A pattern, or a hint in words. */
  rx: string;
  opt: number;
  /** A value that is sent without asking. */
  fx?: string;
  /** The list that it is picked from. */
  list?: string;
};

/** A row of `mkb_billers`. */
export type Biller = Record<
  | 'op_id'
  | 'variant'
  | 'name'
  | 'biller_id'
  | 'category'
  | 'fetch_req'
  | 'exactness'
  | 'channel_limits'
  | 'pay_modes'
  | 'mode_limits'
  | 'params'
  | 'sheet_hash'
  | 'label'
  | 'comm_type'
  | 'cust_type'
  | 'cust_rate'
  | 'link_operator'
  | 'note',
  string
> &
  Record<'id' | 'in_sheet' | 'needs_review' | 'active', number> &
  Record<'min_amt' | 'max_amt' | 'comm_rate', string | null>;

export type BillerDetail = Omit<Biller, 'params'> & {
  params: BillerInput[];
  suggest: Array<Record<'operator_id' | 'operator_name' | 'operator_type', string>>;
};

// biome-ignore format: one list of names
export const EXPORTED_COLUMNS = [
  'op_id', 'name', 'label', 'biller_id', 'category', 'active', 'in_sheet', 'needs_review', 'fetch_req', 'exactness',
  'min_amt', 'max_amt', 'comm_type', 'comm_rate', 'cust_type', 'cust_rate', 'link_operator', 'note',
] as const;

export type CatalogueSettings = {
  on: boolean;
  /** In rupees: for one bill, and for one member's day. */
  order_max: number;
  day_max: number;
  roles: string[];
  note: string;
  agent_id: string;
};

export type DeskCategory = { name: string; label: string } & Record<
  'sort' | 'active' | 'total' | 'on_count',
  number
>;

export type CatalogueState = {
  counts: Record<'billers' | 'active' | 'review' | 'missing' | 'linked' | 'no_comm', number>;
  settings: CatalogueSettings;
  categories: DeskCategory[];
};

export type NamedBiller = Pick<Biller, 'op_id' | 'name' | 'category'> & { what?: string };

/** How a sheet differs from the catalogue. The lists are cut, the counts are whole. */
export type SheetPreview = Record<'new' | 'changed' | 'missing', NamedBiller[]> &
  Record<'same' | 'bad' | 'n_new' | 'n_changed' | 'n_missing', number> & {
    /** Those of the unchanged that an earlier sheet lacked, and this one brings back. */
    n_back: number;
    done: boolean;
  };

export type SheetApplied = Record<'added' | 'updated' | 'flagged' | 'next', number> & {
  done: boolean;
  missing?: number;
};

export type CommissionMatch = Record<'matched' | 'unmatched' | 'circle', number> & {
  /** The first of them, as they will be saved. */
  sample: Array<{ op_id: string; name: string; type: string; rate: number }>;
};

export type MobikwikInfo = Record<'base' | 'key_version' | 'client_id', string> &
  Record<'mapped' | 'switched' | 'pending', number> & {
    ready: boolean;
    missing: string[];
    provider_id: number | null;
    columns: Array<{ column: string; length: number; looks_like: string }>;
  };

/** A row of `mk_log`, without its token. */
export type MobikwikLogRow = Record<'id' | 'http_code', number> &
  Record<
    | 'endpoint'
    | 'order_id'
    | 'url'
    | 'plain_request'
    | 'encrypted_request'
    | 'response'
    | 'error'
    | 'created_at',
    string
  >;

export type UatCase = {
  id: string;
  point: number;
  title: string;
  last_run: string | null;
  http: number | null;
  response: string | null;
};

export type UatState = {
  cases: UatCase[];
  defaults: Record<string, Record<string, string>>;
  uat_host: boolean;
  host: string;
};

export type UatResult = { id: string; ok: boolean; http: number; summary: string };
