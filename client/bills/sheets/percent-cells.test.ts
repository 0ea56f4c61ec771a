/*
 * Checks that `asShown` turns percentage cells into the numbers that people read and leaves other
 * cells alone. It builds a tiny zipped workbook from pairs of cell and expected value, converts
 * it, unzips the result and compares the values in order.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { asShown } from './percent-cells.ts';

const SHEET = 'xl/worksheets/sheet1.xml';

/** Cells of the first style show a percentage, those of the second write "%" behind the number that they hold. */
const STYLES = `<numFmts><numFmt numFmtId="164" formatCode="0.000%"/>
  <numFmt numFmtId="165" formatCode="0.00&quot;%&quot;"/><numFmt numFmtId="166" formatCode="0.00\\%"/></numFmts>
  <cellXfs><xf numFmtId="164"/><xf numFmtId="165"/><xf numFmtId="166"/><xf numFmtId="0"/></cellXfs>`;

test('each cell gives the rate that people read in it', async () => {
  // `s` is the place in `cellXfs`, counted from 0: style 0 is a real percentage, 1 and 2 only
  // write the sign, 3 is plain. So 0.005 becomes 0.5 under style 0, while 0.5 stays under style 1.
  // A8 has the percentage style but is text by its `t="s"`, so its 12 must not change.
  const cells: Array<[written: string, read: string]> = [
    ['<c r="A1" s="0"><v>0.005</v></c>', '0.5'],
    ['<c r="A2" s="1"><v>0.5</v></c>', '0.5'],
    ['<c r="A3" s="2"><v>0.5</v></c>', '0.5'],
    // A formula that was filled down stands in its first cell only.
    ['<c r="A4" s="0"><f t="shared" ref="A4:A5" si="0">B4*2</f><v>0.0125</v></c>', '1.25'],
    ['<c r="A5" s="0"><f t="shared" si="0"/><v>0.02</v></c>', '2'],
    ['<c r="A6" s="3"><f>B6</f><v>7</v></c>', '7'],
    ['<c r="A7" s="0" t="n"><v>0.03</v></c>', '3'],
    ['<c r="A8" s="0" t="s"><v>12</v></c>', '12'],
  ];
  // Holds just the two entries that `asShown` looks at; it is not a complete workbook.
  const book = zipSync({
    'xl/styles.xml': strToU8(STYLES),
    [SHEET]: strToU8(cells.map(([written]) => written).join('')),
  });
  const shown = await asShown(new File([book as Uint8Array<ArrayBuffer>], 'rates.xlsx'));
  const sheet = strFromU8(unzipSync(new Uint8Array(await shown.arrayBuffer()))[SHEET]!);
  assert.deepEqual(
    [...sheet.matchAll(/<v>(.*?)<\/v>/g)].map(([, value]) => value),
    cells.map(([, read]) => read),
  );
});
