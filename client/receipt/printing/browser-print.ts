/*
 * Prints a receipt through the browser's own dialog. The layout lines become HTML elements, these
 * are set into a small page styled for the paper width, and that page is written into an invisible
 * frame that is printed and later removed.
 */
import { pause } from '../../frame/pause.ts';
import type { Receipt } from '../receipt.ts';
import { type PrintHeader, type PrintLine, receiptPrintLayout } from './layout.ts';
import type { Paper } from './settings.ts';

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
/**
 * Works in a single pass, so the ampersand of a replacement is not escaped again. All text taken
 * from the layout must go through here before it enters the page.
 */
const escaped = (text: string) => text.replace(/[&<>"]/g, (letter) => ENTITIES[letter]!);

/**
 * The `size` of a text line doubles as its CSS class, so a new size needs a rule in the page's
 * styles; `none` has no rule and keeps the 12px of the body.
 */
function element(line: PrintLine): string {
  switch (line.kind) {
    case 'rule':
      return `<hr${line.heavy ? ' class="heavy"' : ''}>`;
    case 'bar':
      return `<p class="bar">${escaped(line.text)}</p>`;
    case 'text':
      return `<p class="${line.size}${line.bold ? ' bold' : ''}">${escaped(line.text)}</p>`;
    case 'pair':
      return `<div><span>${escaped(line.label)}</span><b>${escaped(line.value)}</b></div>`;
  }
}

/**
 * The body is narrower than the paper: 48 mm on 58 mm paper and 72 mm on 80 mm.
 */
const printPage = (receipt: Receipt, paper: Paper, header?: PrintHeader) => `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><title>Kavro receipt</title><style>
@page { size: ${paper}mm auto; margin: 2mm }
body { width: ${paper === 80 ? 72 : 48}mm; margin: 0; padding-bottom: 14mm; color: #000; background: #fff;
  font: 12px/1.35 "Courier New", monospace }
p { margin: 0; text-align: center; overflow-wrap: anywhere }
.bold { font-weight: 700 }
.xl { font-size: 28px; font-weight: 800 }
.big { font-size: 19px }
.tall { font-size: 14px }
.bar { margin: 6px 0; padding: 3px 0; font-weight: 700; color: #fff; background: #000;
  -webkit-print-color-adjust: exact; print-color-adjust: exact }
hr { margin: 4px 0; border: 0; border-top: 1px dashed #000 }
.heavy { border-top: 2px solid #000 }
div { display: flex; justify-content: space-between; gap: 8px }
span, b { overflow-wrap: anywhere }
span { flex: none; max-width: 60% }
b { text-align: right }
</style></head><body>${receiptPrintLayout(receipt, header).map(element).join('')}</body></html>`;

/** Opens the browser's print dialog with the receipt on a page as wide as the paper. */
export async function printInBrowser(receipt: Receipt, paper: Paper, header?: PrintHeader) {
  const frame = document.createElement('iframe');
  // Zero size keeps the frame out of sight but still laid out, which `display:none` would not.
  frame.style.cssText = 'position:fixed;right:0;bottom:0;width:0;height:0;border:0';
  document.body.append(frame);
  const { contentDocument: page, contentWindow: view } = frame;
  if (!page || !view) {
    frame.remove();
    throw new Error('Printing is not available here');
  }
  page.open();
  page.write(printPage(receipt, paper, header));
  page.close();
  // Gives the frame time to lay out the new page before it is printed.
  await pause(300);
  view.focus();
  view.print();
  // The frame stays for a while after `print()`, as removing it at once could take the page away
  // from a dialog still using it. The caller does not wait for this.
  setTimeout(() => frame.remove(), 2000);
}
