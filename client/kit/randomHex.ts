/** So many bytes from the browser's secure source. Unlike `randomUUID`, it is there on plain http too. */
export const randomHex = (bytes: number) =>
  Array.from(crypto.getRandomValues(new Uint8Array(bytes)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('');
