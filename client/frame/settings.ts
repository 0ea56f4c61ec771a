import type { ClientSettings } from '../../contract/client-settings.ts';
import { parsed } from './storage.ts';

let read: ClientSettings | undefined;

/** What the service wrote into the page about this installation. */
export function clientSettings(): ClientSettings {
  read ??= (parsed(document.getElementById('kavro-settings')?.textContent ?? null) as ClientSettings) ?? {};
  return read;
}

/** The link to the phone app, for an installation that has `android_app`. */
export const ANDROID_APP = { href: '/download/kavro.apk', download: 'Kavro.apk' };
