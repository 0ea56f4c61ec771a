import { copyText } from './copy.ts';
import { inNativeShell, nativePlugin } from './native.ts';
import { PRODUCT } from './product.ts';

/** Where a generated file ended up. */
type SaveResult =
  { how: 'documents'; path: string } | { how: 'shared' } | { how: 'cancelled' } | { how: 'browser' };

const cleanFileName = (name: string) => name.replace(/[^A-Za-z0-9._-]+/g, '_');

const wasCancelled = (failure: unknown, words = /cancel/i) => {
  const { name, message } = (failure ?? {}) as { name?: string; message?: string };
  return words.test(`${name} ${message}`);
};

export const base64 = (blob: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve((reader.result as string).replace(/^[^,]*,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });

const write = async (blob: Blob, path: string, directory: 'CACHE' | 'DOCUMENTS') =>
  nativePlugin('Filesystem').writeFile({ path, data: await base64(blob), directory, recursive: true });

function download(blob: Blob, name: string) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(blob);
  link.download = name;
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(link.href), 4_000);
}

/** A browser downloads the file; the phone app asks where it should go. Fails when neither worked. */
export async function saveOrShareBlob(
  blob: Blob,
  name: string,
  text?: string,
): Promise<'saved' | 'shared' | 'cancelled'> {
  if (!inNativeShell) {
    download(blob, name);
    return 'saved';
  }
  const title = cleanFileName(name);
  const { uri } = await write(blob, title, 'CACHE');
  try {
    await nativePlugin('Share').share({ title, text, url: uri, dialogTitle: 'Save or share' });
    return 'shared';
  } catch (failure) {
    if (wasCancelled(failure)) return 'cancelled';
    throw failure;
  }
}

/** Offers a picture to other apps. False where the browser cannot; who thinks better of it has been offered it too. */
export async function sharePicture(
  png: Blob,
  name: string,
  words: { title: string; text: string },
): Promise<boolean> {
  const files = [new File([png], name, { type: 'image/png' })];
  if (!inNativeShell && !navigator.canShare?.({ files })) return false;
  try {
    await (inNativeShell ? saveOrShareBlob(png, name, words.text) : navigator.share({ files, ...words }));
  } catch (failure) {
    if (!wasCancelled(failure, /cancel|abort/i)) throw failure;
  }
  return true;
}

/** In the phone app into its folder in Documents, or where the person wants it when that folder is closed to us. */
export async function saveToDocuments(blob: Blob, name: string): Promise<SaveResult> {
  if (!inNativeShell) {
    await saveOrShareBlob(blob, name);
    return { how: 'browser' };
  }
  const path = `Kavro/${cleanFileName(name)}`;
  try {
    await write(blob, path, 'DOCUMENTS');
    return { how: 'documents', path: `Documents/${path}` };
  } catch {
    return { how: (await saveOrShareBlob(blob, name)) === 'cancelled' ? 'cancelled' : 'shared' };
  }
}

export function saveResultMessage(result: SaveResult): string {
  if (result.how === 'cancelled') return '';
  if (result.how === 'documents') return `Saved in ${result.path}`;
  return result.how === 'shared' ? 'Choose where to save it.' : 'Downloaded.';
}

/** Offers the text to other apps, or copies it where the device cannot. */
export async function shareText(
  text: string,
  url?: string,
  title = PRODUCT,
): Promise<'shared' | 'copied' | 'cancelled'> {
  try {
    if (inNativeShell) {
      await nativePlugin('Share').share({ title, text, url, dialogTitle: 'Share' });
      return 'shared';
    }
    if (navigator.share) {
      await navigator.share(url ? { title, text, url } : { title, text });
      return 'shared';
    }
  } catch (failure) {
    if (wasCancelled(failure, /cancel|abort/i)) return 'cancelled';
  }
  return (await copyText(url ? `${text} ${url}` : text)) ? 'copied' : 'cancelled';
}
