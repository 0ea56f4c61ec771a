/*
 * Pins down how savedName joins title and address: the query is ignored, an ending that the title
 * already has is not doubled, and a title without a usable character becomes "file".
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { savedName } from './file-name.ts';

test('a published file is saved under its title, with one ending', () => {
  const cases = [
    ['GST form (2024)?', '/media/gst.PDF?x=1.5', 'GST form 2024.pdf'],
    ['Rates.PDF', '/media/rates.pdf', 'Rates.PDF'],
    ['फ़ॉर्म', '/media/form.docx', 'file.docx'],
    ['Driver', '/media/v1.2/driver', 'Driver'],
  ] as const;
  for (const [title, address, name] of cases) assert.equal(savedName(title, address), name);
});
