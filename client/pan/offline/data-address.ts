// Files travel to and from the service as `data:` addresses.

import { fromBase64 } from '../../kit/base64.ts';

export const PDF_ADDRESS = 'data:application/pdf;base64,';

/** What follows the comma; bare Base64 stays whole. */
export const contentOf = (address: string) => address.slice(address.indexOf(',') + 1).replace(/\s/g, '');

export const sizeOf = (address: string) => Math.round((address.length - address.indexOf(',') - 1) * 0.75);

export const bytesOf = (address: string) => fromBase64(contentOf(address));

/** A picture or a PDF, whatever else the address claims: opened in a tab, a page would run as one of ours. */
export const typeOf = (address: string) =>
  /^data:(image\/(?:jpeg|png))/.exec(address)?.[1] ?? 'application/pdf';

export const blobOf = (address: string) => new Blob([bytesOf(address)], { type: typeOf(address) });
