/*
 * Puts a message's time into words, as an age or as a day's heading. Both read the stamp with
 * `momentOf` and write dates in India's time zone, whatever the device is set to.
 */
import { rightTime } from '../frame/time.ts';
import { momentOf } from '../kit/ages.ts';
import { dayOf } from '../kit/dates.ts';

const words = (format: Intl.DateTimeFormatOptions, moment: number) =>
  new Date(moment).toLocaleString('en-IN', { ...format, timeZone: 'Asia/Kolkata' });

/** How long ago something happened, in a word or two. */
export function relativeTime(stamp: string, now = rightTime()): string {
  const moment = momentOf(stamp);
  if (Number.isNaN(moment)) return stamp;
  // A stamp slightly ahead of `now` counts as zero seconds old.
  const seconds = Math.max(0, (now - moment) / 1_000);
  if (seconds < 60) return 'Just now';
  if (seconds < 3_600) return `${Math.floor(seconds / 60)} min ago`;
  if (seconds < 86_400) return `${Math.floor(seconds / 3_600)} hr ago`;
  return words({ day: '2-digit', month: 'short', hour: 'numeric', minute: '2-digit' }, moment);
}

/** The heading of the day on which something happened. */
export function dayLabel(stamp: string, now = rightTime()): string {
  const moment = momentOf(stamp);
  if (Number.isNaN(moment)) return 'Earlier';
  const days = dayOf(now) - dayOf(moment);
  if (days <= 0) return 'Today';
  if (days === 1) return 'Yesterday';
  // An undefined `year` leaves the year out: 4 days back reads "01 Jan", 369 days back "01 Jan
  // 2025".
  return words({ day: '2-digit', month: 'short', year: days > 300 ? 'numeric' : undefined }, moment);
}
