/**
 * Names a device by the first pattern that its user agent matches, so order matters: Android
 * agents also say Linux, and iPhone agents say "like Mac OS X".
 */
const SYSTEMS: Array<[RegExp, string]> = [
  [/android/i, 'Android'],
  [/iphone|ipad/i, 'iPhone / iPad'],
  [/windows/i, 'Windows'],
  [/mac os/i, 'Mac'],
  [/linux/i, 'Linux'],
];

/**
 * Edge agents also name Chrome and Safari, and Chrome agents also name Safari, so Safari has to
 * come last.
 */
const BROWSERS: Array<[RegExp, string]> = [
  [/edg/i, 'Edge'],
  [/firefox/i, 'Firefox'],
  [/chrome/i, 'Chrome'],
  [/safari/i, 'Safari'],
];

/** "Android · Chrome", from what a browser says of itself. */
export function device_label(agent: string): string {
  const first = (known: typeof SYSTEMS, other: string) =>
    known.find(([sign]) => sign.test(agent))?.[1] ?? other;
  return `${first(SYSTEMS, 'Device')} · ${first(BROWSERS, 'App')}`;
}
