/*
 * Gives a receipt to the customer as picture and text. In the phone app it goes through the native
 * share; in a browser through navigator.share, and if that is missing or fails, the picture is
 * saved and the text copied. Each way reports its outcome as one of the Shared words.
 */
import { copyText } from '../frame/copy.ts';
import { inNativeShell } from '../frame/native.ts';
import { PRODUCT } from '../frame/product.ts';
import { saveOrShareBlob, shareText } from '../frame/share.ts';
import { type PictureOptions, receiptImage } from './picture.ts';
import type { Receipt } from './receipt.ts';
import { receiptFileName, receiptText } from './text.ts';

const TITLE = `${PRODUCT} receipt`;

export type Shared = 'shared' | 'copied' | 'saved' | 'cancelled';

/** Gives the receipt to the customer by the best way that the device has, picture and text together. */
export async function shareReceipt(receipt: Receipt, options: PictureOptions): Promise<Shared> {
  const text = receiptText(receipt);
  const name = receiptFileName(receipt);
  // A picture that cannot be drawn becomes null, and the text goes on alone.
  const picture = await receiptImage(receipt, options).catch(() => null);
  if (inNativeShell) return shareFromApp(picture, name, text);
  // Only undefined leads on to keep: "cancelled" is an answer too, and nothing is saved against
  // the customer's choice.
  return (await shareFromBrowser(picture, name, text)) ?? keep(picture, name, text);
}

async function shareFromApp(picture: Blob | null, name: string, text: string): Promise<Shared> {
  const asText = () => shareText(text, undefined, TITLE);
  // A full device cannot write the picture; the text still goes.
  const outcome = picture ? await saveOrShareBlob(picture, name, text).catch(asText) : await asText();
  return outcome === 'cancelled' ? 'cancelled' : 'shared';
}

/** Nothing when the browser cannot share, or failed to. */
async function shareFromBrowser(
  picture: Blob | null,
  name: string,
  text: string,
): Promise<Shared | undefined> {
  if (!navigator.share) return;
  const files = picture ? [new File([picture], name, { type: 'image/png' })] : [];
  // Files are added only if the browser accepts them; otherwise the text is shared without the
  // picture.
  const withPicture = files.length > 0 && navigator.canShare?.({ files });
  try {
    await navigator.share({ title: TITLE, text, ...(withPicture && { files }) });
    return 'shared';
  } catch (failure) {
    return (failure as Error).name === 'AbortError' ? 'cancelled' : undefined;
  }
}

async function keep(picture: Blob | null, name: string, text: string): Promise<Shared> {
  if (picture) await saveOrShareBlob(picture, name);
  // "copied" is also the answer when the picture was saved before it.
  if (await copyText(text)) return 'copied';
  return picture ? 'saved' : 'cancelled';
}
