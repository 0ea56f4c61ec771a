import { inNativeShell, openInAppBrowser } from './native.ts';
import { saveToDocuments } from './share.ts';

/** For these the device has apps of its own. */
const OTHER_APPS = /^(upi|tel|sms|smsto|mailto|whatsapp|intent):/i;

type Link = {
  /** The full address and the one that was written. */
  href: string;
  written: string;
  download: boolean;
  /** Opens a new window or names its relation to the page. */
  outward: boolean;
};

/** The phone app's web view cannot save a file or leave the app by itself. */
export function linkRoad({ href, written, download, outward }: Link, origin: string) {
  const web = /^https?:/i.test(href);
  if (download && (web || /^(blob|data):/i.test(href))) return 'save';
  if (web && outward && new URL(href).origin !== origin) return 'browser';
  if (OTHER_APPS.test(written)) return 'app';
  return 'page';
}

async function save(href: string, name: string) {
  try {
    const file = await fetch(href);
    if (!file.ok) throw new Error(`The file answered ${file.status}`);
    await saveToDocuments(await file.blob(), name);
  } catch {
    await openInAppBrowser(href);
  }
}

export function nativeLinkHandler() {
  if (!inNativeShell) return;
  const follow = (click: MouseEvent) => {
    const link = click.target instanceof Element && click.target.closest<HTMLAnchorElement>('a[href]');
    if (!link || click.defaultPrevented) return;
    const { href } = link;
    const road = linkRoad(
      {
        href,
        written: link.getAttribute('href')!.trim(),
        download: link.hasAttribute('download'),
        outward: link.target === '_blank' || link.hasAttribute('rel'),
      },
      location.origin,
    );
    if (road === 'page') return;
    click.preventDefault();
    if (road === 'save') void save(href, link.download || 'file');
    else if (road === 'browser') void openInAppBrowser(href);
    else location.assign(href);
  };
  document.addEventListener('click', follow, { capture: true });
}
