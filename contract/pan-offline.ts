// NSDL Offline: the paper application for a new PAN or a correction, and the desk that works it.

import { all_states } from './indian-states.ts';

export type PaamKind = 'new' | 'csf';

export const CARD_TYPES = ['Physical PAN Card', 'e-PAN Card'];
export const GENDERS = ['Male', 'Female', 'Transgender'];

/** These say whose application it is: the office corrects all others. */
export const FIXED_FIELDS = ['aadhaar_number', 'pan_number'];

export const PAAM_INCOME = [
  'Salary',
  'Capital Gains',
  'Income from Business Profession',
  'Income from Other Sources',
  'Income from House Property',
  'No Income',
];
export const PAAM_CAPACITY = ['Self', 'Representative Assessee'] as const;

export const paam_states = (): Record<string, string> => ({
  ...Object.fromEntries(all_states().map(({ id, name }) => [id, name])),
  37: 'LADAKH',
  88: 'OUTSIDE INDIA',
});

/** What a correction's printed form can have ticked. */
export const CORRECTED = ['name', 'gender', 'dob', 'address', 'contact', 'father', 'mother'] as const;

/** In the order of the desk's settings. The last one's price is what an application costs the platform. */
export const PRICED_TYPES = [
  'retailer',
  'distributor',
  'supdistributor',
  'apipartner',
  'wluser',
  'mainadmin',
] as const;
export type PricedType = (typeof PRICED_TYPES)[number];

/** The most that one upload may weigh. */
export const UPLOAD_BYTES = 1_000_000;

export type Proofs = Record<'identity' | 'address' | 'dob', string[]>;
export type StoredFile = 'photo' | 'signature' | 'documents';
export type FormChoices = {
  states: Record<string, string>;
  income: readonly string[];
  capacity: readonly string[];
};

export type PaamStatus = FormChoices & {
  service_on: boolean;
  configured: boolean;
  price_new: string;
  price_csf: string;
  hold_fee: string;
  ao_help_url: string;
};

type Progress = {
  id: number;
  order_id: string;
  kind: PaamKind;
  date_time: string;
  name: string;
  amount: string;
  status: string;
  ack_no: string;
  remark: string;
  hold: number;
  hold_reason: string;
  /** Empty until the desk has made the form ("Done") and recorded the PAN ("Ready"). */
  proc: string;
  issued_pan: string;
};

export type MemberApplication = Progress & {
  mobile: string;
  pan_number: string;
  docs_sent: number;
  old_balance: string | null;
  new_balance: string | null;
};

export type HeldApplication = {
  kind: PaamKind;
  form: Record<string, string | null>;
  hold_reason: string;
  fee: string;
  has: Record<StoredFile, boolean>;
};

export type DeskApplication = Progress & {
  username: string;
  prefill_gen: number;
  issued_at: string | null;
  has_docs: number;
};

export type Bucket = 'todo' | 'hold' | 'pending' | 'done' | 'ready' | 'success' | 'failed';

/** Staff are not told the cost. */
export type DeskCounts = Record<Bucket, number> & { prefill_cost?: string };

export type Review = FormChoices & { form: Record<string, string>; proofs: Proofs; can_edit: boolean };

/** Amounts in rupees, as the file keeps them. */
export type PaamSettings = {
  prices: Record<PaamKind, Record<PricedType, number>>;
  hold_fee: number;
  prefill_cost: number;
  /** The handwriting of the prefilled form; 0 leaves it to PAAM. */
  font: number;
  auto_probe: boolean;
};

export type KeySource = 'server file' | 'admin panel' | 'none';
export type DeskSettings = PaamSettings & { configured: boolean; keys_source: KeySource };
