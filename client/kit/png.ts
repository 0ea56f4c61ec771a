/**
 * Wraps the callback of `toBlob` in a promise that rejects when no picture comes.
 */
export const canvasToPng = (canvas: HTMLCanvasElement) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob(
      (png) => (png ? resolve(png) : reject(new Error('Could not make the picture.'))),
      'image/png',
    ),
  );
