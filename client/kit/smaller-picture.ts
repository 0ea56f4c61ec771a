/** On white, since JPEG knows no transparency; never enlarged. */
export function drawn(picture: ImageBitmap, longest: number): HTMLCanvasElement {
  const scale = Math.min(1, longest / Math.max(picture.width, picture.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(picture.width * scale));
  canvas.height = Math.max(1, Math.round(picture.height * scale));
  const pen = canvas.getContext('2d')!;
  pen.fillStyle = '#fff';
  pen.fillRect(0, 0, canvas.width, canvas.height);
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas;
}

/**
 * A camera's photo as a JPEG of at most so many bytes, on which a card's small print can still be read.
 * A file that fits already, or cannot be made to, comes back as it is.
 */
export async function fittedPhoto(file: File, most: number): Promise<File> {
  const picture = file.size > most && (await createImageBitmap(file).catch(() => null));
  if (!picture) return file;
  try {
    for (const longest of [2000, 1400]) {
      const canvas = drawn(picture, longest);
      const jpeg = await new Promise<Blob | null>((made) => canvas.toBlob(made, 'image/jpeg', 0.85));
      if (jpeg && jpeg.size <= most) return new File([jpeg], 'photo.jpg', { type: jpeg.type });
    }
    return file;
  } finally {
    picture.close();
  }
}
