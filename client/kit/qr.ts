export interface QrLook {
  /** Side in px. */
  width: number;
  /** The quiet edge, in modules. */
  margin?: number;
  /** The colour of the modules, as "#rrggbb". */
  dark?: string;
}

/** The text as a QR code on white. The generator is fetched with the first code. */
export async function qrCanvas(text: string, { width, margin = 1, dark = '#000000' }: QrLook) {
  // A failed load that the update watcher has dealt with comes as nothing.
  const generator = await import('qrcode').catch(() => undefined);
  if (!generator) throw new Error('Could not draw the QR code. Please check your internet connection.');
  const canvas = document.createElement('canvas');
  await generator.toCanvas(canvas, text, {
    width,
    margin,
    errorCorrectionLevel: 'M',
    color: { dark, light: '#ffffff' },
  });
  return canvas;
}
