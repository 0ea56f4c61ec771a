// Reading a large workbook takes seconds: here the page goes on meanwhile, and can give up on it.

import { readSheet } from 'read-excel-file/web-worker';
import { asShown } from './percent-cells.ts';

addEventListener(
  'message',
  async ({ data: { file, sheet } }: MessageEvent<{ file: File; sheet?: string }>) => {
    try {
      const shown = await asShown(file);
      const rows = await readSheet(shown, sheet ?? 1).catch(() => readSheet(shown, 1));
      postMessage(rows.map((row) => row.map((cell) => String(cell ?? '').trim())));
    } catch {
      postMessage(null);
    }
  },
);
