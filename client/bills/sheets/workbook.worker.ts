// Reading a large workbook takes seconds: here the page goes on meanwhile, and can give up on it.

import { readSheet } from 'read-excel-file/web-worker';

addEventListener(
  'message',
  async ({ data: { file, sheet } }: MessageEvent<{ file: File; sheet?: string }>) => {
    try {
      const rows = await readSheet(file, sheet ?? 1).catch(() => readSheet(file, 1));
      postMessage(rows.map((row) => row.map((cell) => String(cell ?? '').trim())));
    } catch {
      postMessage(null);
    }
  },
);
