/*
 * Defines the draft that the form edits and converts it from and to the stored shape. draftOf
 * reads a stored broadcast into a draft, fieldsOf flattens a draft into request fields, and
 * sentWords words the answer. In a draft the link is an object and the channels are separate
 * ticks; outside it they are a plain address and one comma-joined string. A change to one
 * direction needs the matching change in the other.
 */
import { state_name } from '../../../contract/indian-states.ts';
import type { Audience, Broadcast, BroadcastSent } from '../../../contract/messages.ts';
import { dotted } from '../../kit/dotted.ts';
import { dateText } from '../../kit/format.ts';
import { inWords } from '../../kit/words.ts';
import { type Link, NO_LINK, type Targets } from '../typing.ts';

/**
 * The keys are what is stored as the kind; the words are labels only.
 */
export const KINDS = { info: 'Update', offer: 'Offer', alert: 'Alert', success: 'Good news' };

export const AUDIENCES: Record<Audience, string> = {
  all: 'Everyone',
  usertype: 'User type',
  plan: 'Plan',
  state: 'State',
  users: 'Specific users',
};

/** By their hours. */
export const EXPIRIES = { 0: 'Never', 6: '6 hours', 24: '1 day', 72: '3 days', 168: '7 days' };

/**
 * draftOf looks a stored link up here. If an entry is removed, older broadcasts with its address
 * reopen with that address in the text field.
 */
export const TARGETS: Targets = [
  ['', 'Nothing (just read)'],
  ['/user/wallet?tab=add', 'Add Money'],
  ['/user/recharge', 'Mobile recharge'],
  ['/user/recharge?t=DTH', 'DTH recharge'],
  ['/user/bills', 'Bill payment'],
  ['/user/uti-pan', 'PAN 2.0'],
  ['/user/tokens', 'UTI tokens'],
  ['/user/upi-atm', 'UPI ATM'],
  ['/user/plan', 'Plans & rates'],
  ['/user/refer', 'Refer & earn'],
  ['/user/support', 'Support'],
];

/** A broadcast while it is written. */
export type Draft = Pick<Broadcast, 'title' | 'body' | 'kind' | 'image' | 'audience' | 'audience_val'> & {
  link: Link;
  push: boolean;
  email: boolean;
  later: boolean;
  /**
   * In the form of a datetime-local field, with a T between date and time; empty until one is
   * chosen.
   */
  send_at: string;
  expires_hours: string;
};

export type Writing = { draft: Draft; change: (changes: Partial<Draft>) => void };

export const EMPTY_DRAFT: Draft = {
  title: '',
  body: '',
  kind: 'info',
  link: NO_LINK,
  image: '',
  audience: 'all',
  audience_val: '',
  push: false,
  email: false,
  later: false,
  send_at: '',
  expires_hours: '0',
};

/**
 * Splitting first compares whole names: 'inapp,email' goes by email but not by push.
 */
export const goesBy = ({ channels }: Broadcast, channel: 'push' | 'email') =>
  channels.split(',').includes(channel);

/** The same message to the same people; its time is chosen anew. */
export function draftOf(sent: Broadcast): Draft {
  const { title, body, kind, image, audience, audience_val, link } = sent;
  // Whatever is not set below keeps its value from EMPTY_DRAFT, so a reused broadcast is neither
  // scheduled nor set to disappear, whatever the earlier one was.
  return {
    ...EMPTY_DRAFT,
    ...{ title, body, kind, image, audience, audience_val },
    link: { to: link, typed: !TARGETS.some(([to]) => to === link) },
    push: goesBy(sent, 'push'),
    email: goesBy(sent, 'email'),
  };
}

/**
 * Blanks alone do not count as text. A time is required only when scheduling, and one that has
 * passed is accepted, for which the page words its question differently.
 */
export const isWritten = ({ title, body, later, send_at }: Draft) =>
  title.trim() !== '' && body.trim() !== '' && (!later || send_at !== '');

/**
 * An unticked channel leaves false in the list, and the filter drops it: email without push gives
 * 'inapp,email'. The time is sent with a space in place of the T, or empty when the broadcast is
 * not scheduled.
 */
export const fieldsOf = ({ link, push, email, later, send_at, ...rest }: Draft) => ({
  ...rest,
  link: link.to,
  channels: ['inapp', push && 'push', email && 'email'].filter(Boolean).join(','),
  send_at: later ? send_at.replace('T', ' ') : '',
});

export function sentWords({ push, email }: Draft, sent: BroadcastSent): string {
  if (sent.scheduled) return `Scheduled for ${dateText(sent.at)} (${sent.recipients} customers).`;
  // The job came by in that very moment and took it: its counts are not known yet.
  if (sent.already) return 'It is being sent. The list below shows whom it reached.';
  // A ticked channel whose count is absent from the answer reads as 0, and a push note follows its
  // count in brackets.
  const parts = [
    `Sent to ${sent.recipients} customer(s)'s inbox`,
    push && `push to ${sent.push ?? 0} device(s)${sent.push_note ? ` (${sent.push_note})` : ''}`,
    email && `${sent.mails ?? 0} e-mail(s)`,
  ];
  return `${dotted(...parts)}.`;
}

/** A state is kept as its number, a user type as its key. */
export function valueWords(audience: Audience, value: string): string {
  // A number without a known state name is shown as it is stored.
  if (audience === 'state') return state_name(value) || value;
  return audience === 'usertype' ? inWords(value) : value;
}
