// The service writes its times without a zone; they are read as the device's own.
const read = (stamp: string) => new Date(stamp.replace(' ', 'T'));

const words = (format: Intl.DateTimeFormatOptions, date: Date) => date.toLocaleString('en-IN', format);

/** How long ago something happened, in a word or two. */
export function relativeTime(stamp: string, now = new Date()): string {
  const date = read(stamp);
  if (Number.isNaN(date.getTime())) return stamp;
  const seconds = Math.max(0, (now.getTime() - date.getTime()) / 1_000);
  if (seconds < 60) return 'Just now';
  if (seconds < 3_600) return `${Math.floor(seconds / 60)} min ago`;
  if (seconds < 86_400) return `${Math.floor(seconds / 3_600)} hr ago`;
  return words({ day: '2-digit', month: 'short', hour: 'numeric', minute: '2-digit' }, date);
}

const startOfDay = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();

/** The heading of the day on which something happened. */
export function dayLabel(stamp: string, now = new Date()): string {
  const date = read(stamp);
  if (Number.isNaN(date.getTime())) return 'Earlier';
  const days = Math.round((startOfDay(now) - startOfDay(date)) / 86_400_000);
  if (days <= 0) return 'Today';
  if (days === 1) return 'Yesterday';
  return words({ day: '2-digit', month: 'short', year: days > 300 ? 'numeric' : undefined }, date);
}
