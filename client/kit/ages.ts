/** The service's times are India's, wherever somebody reads them. NaN for what is no time. */
export const momentOf = (stamp: string) => Date.parse(`${stamp.replace(' ', 'T')}+05:30`);

export const minutesSince = (stamp: string) => (Date.now() - momentOf(stamp)) / 60_000;

/** "3 h ago"; `none` is for what never happened. */
export function agoText(stamp: string | null, none = 'never'): string {
  if (!stamp) return none;
  const minutes = Math.floor(minutesSince(stamp));
  if (Number.isNaN(minutes)) return stamp;
  if (minutes < 1) return 'just now';
  if (minutes < 60) return `${minutes} min ago`;
  return minutes < 1_440 ? `${Math.floor(minutes / 60)} h ago` : `${Math.floor(minutes / 1_440)} d ago`;
}
