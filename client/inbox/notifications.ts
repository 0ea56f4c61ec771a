import { useSyncExternalStore } from 'react';
import type { InboxMessage } from '../../contract/inbox.ts';
import { SUPPORT_PAGE } from '../../contract/support.ts';
import { callApi } from '../frame/api.ts';
import { forgetWithSession } from '../frame/caches.ts';
import { newReaders } from '../frame/readers.ts';
import { rightTime } from '../frame/time.ts';
import { momentOf } from '../kit/ages.ts';

export type { InboxMessage };

type Poll = { unread: number; latest_id: number; items: InboxMessage[] };

const TOAST_LIFE = 8_000;
const TOASTS_AT_ONCE = 3;
/** A message that comes so much later than a screen has told the same is about something else. */
const TOLD_FOR = 120_000;

let unread = 0;
let toasts: readonly InboxMessage[] = [];
let highestId = 0;
type News = { title: string; about: string; at: number };
/** What a screen has told already: the title of its message, a text that it holds, and when. */
let told: readonly News[] = [];
/** The poll that runs. Once it is dropped, its late answer counts for nobody. */
let running: symbol | undefined;
const readers = newReaders();

/** Those who show the wallet's balance, and want to ask for it again when a message says that money has moved. */
export const moneyNews = newReaders();
const ABOUT_MONEY = ['money', 'recharge'];
/** The same for lists of orders: some messages tell how one ended without moving money. */
export const orderNews = newReaders();
const ORDERS = '/user/reports';
/** And for whether the member's identity is checked. */
export const kycNews = newReaders();
/** And for answers to queries. */
export const supportNews = newReaders();

export const useUnreadCount = () => useSyncExternalStore(readers.watch, () => unread);
export const useToasts = () => useSyncExternalStore(readers.watch, () => toasts);

export const unreadCount = () => unread;
export const shownToasts = () => toasts;

export function setUnreadCount(count: number) {
  unread = Math.max(0, count);
  readers.tell();
}

/** The toast whose time runs. On a phone it covers the others, which wait for theirs. */
let onTop: InboxMessage | undefined;
let ending: ReturnType<typeof setTimeout> | undefined;

function showToasts(next: readonly InboxMessage[]) {
  toasts = next;
  if (onTop !== toasts[0]) {
    clearTimeout(ending);
    onTop = toasts[0];
    if (onTop) ending = setTimeout(dismissToast, TOAST_LIFE, onTop.id);
  }
  readers.tell();
}

export const dismissToast = (id: number) => showToasts(toasts.filter((toast) => toast.id !== id));

const tells = ({ title, body, created_at }: InboxMessage, news: News) =>
  title === news.title && body.includes(news.about) && momentOf(created_at) < news.at + TOLD_FOR;

const markRead = ({ id }: InboxMessage) => {
  unread = Math.max(0, unread - 1);
  void callApi('notify', 'read', { id, _quiet: true }).catch(() => {});
};

/** For a screen that shows how something ended: the message that says the same comes as read, without a toast. */
export function toldOnScreen(title: string, about: string) {
  const news = { title, about, at: rightTime() };
  const shown = toasts.find((toast) => tells(toast, news));
  if (shown) {
    markRead(shown);
    return dismissToast(shown.id);
  }
  told = [...told, news];
}

function wasTold(message: InboxMessage) {
  const news = told.find((one) => tells(message, one));
  told = told.filter((other) => other !== news);
  return news !== undefined;
}

/** For whoever stops asking meanwhile: the next poll tells the same news. */
export function dropPoll() {
  running = undefined;
}

/** The next person starts with nothing. */
export function resetNotifications() {
  unread = 0;
  told = [];
  highestId = 0;
  dropPoll();
  showToasts([]);
}
forgetWithSession(resetNotifications);

function vibrate() {
  // Browsers complain on the console when nobody has touched the page yet.
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(60);
}

/** Asks once what is new. The first answer after a start only tells the counts. */
export async function pollNotifications() {
  if (running) return;
  const poll = Symbol();
  running = poll;
  try {
    const answer = await callApi<Poll>('notify', 'poll', { after_id: highestId, _quiet: true });
    if (running !== poll) return;
    const items = highestId === 0 ? [] : answer.items;
    const fresh = items.filter((message) => !message.read);
    const known = fresh.filter(wasTold);
    const arrived = fresh.filter((message) => !known.includes(message));
    // Never 0 again, or the first message after an emptied inbox would pass for an old one.
    highestId = Math.max(1, highestId, answer.latest_id);
    unread = Math.max(0, answer.unread);
    known.forEach(markRead);
    if (arrived.length > 0) {
      showToasts([...arrived.sort((one, other) => one.id - other.id), ...toasts].slice(0, TOASTS_AT_ONCE));
      vibrate();
    }
    readers.tell();
    const moved = items.some(({ kind }) => ABOUT_MONEY.includes(kind));
    if (moved) moneyNews.tell();
    if (moved || items.some(({ link }) => link.startsWith(ORDERS))) orderNews.tell();
    if (items.some(({ link }) => link === '/user/kyc')) kycNews.tell();
    if (items.some(({ link }) => link === SUPPORT_PAGE)) supportNews.tell();
  } catch {
    // The next poll tries again.
  } finally {
    if (running === poll) running = undefined;
  }
}
