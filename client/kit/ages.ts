/** The service's times are India's, wherever the administrator sits. NaN for what is no time. */
export const minutesSince = (stamp: string) =>
  (Date.now() - Date.parse(`${stamp.replace(' ', 'T')}+05:30`)) / 60_000;

export function agoText(stamp: string): string {
  const minutes = Math.floor(minutesSince(stamp));
  if (Number.isNaN(minutes)) return stamp || 'never';
  if (minutes < 1) return 'just now';
  if (minutes < 60) return `${minutes} min ago`;
  return minutes < 1_440 ? `${Math.round(minutes / 60)} h ago` : `${Math.round(minutes / 1_440)} d ago`;
}
