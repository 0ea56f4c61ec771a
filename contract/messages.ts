// What the office tells its members, and how it watches the delivery.

import { search_text } from './text.ts';

export const NOTIF_KINDS = ['info', 'offer', 'alert', 'success'] as const;
const NOTIF_AUDIENCES = ['all', 'usertype', 'plan', 'state', 'users'] as const;

export type Audience = (typeof NOTIF_AUDIENCES)[number];

/** In characters. */
export const LONGEST = {
  title: 80,
  body: 500,
  note: 3000,
  push_title: 60,
  push_text: 200,
  subject: 150,
  mail: 5000,
  reply: 2000,
};

/** As a person counts them: a face such as 🙂 is one. */
export const characters = (text: string): number => Array.from(text).length;

/** Addresses in one call of the bulk mail. */
export const MAILS_AT_ONCE = 40;

/** A user name holds no blank; a plan's name may. */
export const audience_values = (audience: string, values: string): string[] =>
  values
    .split(audience === 'users' ? /[\s,]+/ : ',')
    .map((value) => (audience === 'users' ? search_text(value) : value.trim()))
    .filter(Boolean);

export type AudienceOptions = Record<'usertype' | 'plan' | 'state', string[]> & { push_ready: boolean };

export type AudienceCount = { count: number; sample: Array<{ username: string; owner_name: string }> };

export type Broadcast = {
  id: number;
  title: string;
  body: string;
  kind: string;
  link: string;
  image: string;
  audience: Audience;
  audience_val: string;
  /** "inapp,push,email" */
  channels: string;
  status: 'scheduled' | 'sending' | 'sent' | 'failed';
  send_at: string;
  sent_at: string | null;
  expires_at: string | null;
  recipients: number;
  push_recipients: number;
  /** The last problem with the push, or why the broadcast failed. */
  push_note: string;
  mails: number;
};

export type ListedBroadcast = Broadcast & { reads: number; cleared: number };

export type Delivered = {
  recipients: number;
  push?: number;
  push_note?: string;
  mails?: number;
  /** Somebody else delivers it, or has done so. */
  already?: true;
};

export type BroadcastSent = Delivered & { id: number; scheduled: boolean; at?: string };

export type Query = {
  id: number;
  complaint_type: string;
  username: string;
  date: string;
  tran_id: string | null;
  complaint_msg: string;
  admin_msg: string | null;
};

/** A reply counts as accepted when its field `key` holds `value`. */
export type SuccessRule = { key: string; value: string };

/** The account at PNS Chat, the texts registered there, and which of our variables fills each of their places. */
export type PnsSettings = {
  sender: string;
  pe_id: string;
  sms_map: Record<string, { sid?: string; params?: Record<string, string> }>;
  wa_map: Record<string, { wid?: string; body?: string[]; button?: string }>;
};

export type ChainItem = {
  key: string;
  label: string;
  kind: 'TEXT' | 'WHATSAPP';
  enabled: boolean;
  note: string;
  off: boolean;
  judge?: SuccessRule;
};

export type Chain = {
  items: ChainItem[];
  pns: PnsSettings & { authkey_set: boolean; host: string };
  templates: string[];
};

export type PnsBalance = { code: number; reply: string; key_tail: string; key_len: number };

/** One attempt to send something, without its secrets. */
export type ProviderCall = {
  provider: string;
  http_code: number;
  ok: '1' | '0';
  request: string;
  reply: string;
};

export type TestResult = {
  ok: boolean;
  seconds: number;
  tried: number;
  via: string;
  detail: string;
  calls: ProviderCall[];
};
