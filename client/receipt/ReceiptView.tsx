/*
 * Shows a receipt as a ticket with four actions beneath it: share, copy, print and save. The
 * sender is worked out once per render and goes to the ticket, the shared receipt and the saved
 * picture alike, so all three carry the same name, logo and help number. Share, copy and save
 * report through one message line, where a new message replaces the last. Print opens a panel
 * below instead.
 */
import { CircleAlert, CircleCheck, Copy, Download, type LucideIcon, Printer, Share2 } from 'lucide-react';
import { useState } from 'react';
import { useAppInfo, useBrand } from '../frame/brand.ts';
import { copyText } from '../frame/copy.ts';
import { PRODUCT } from '../frame/product.ts';
import { saveResultMessage, saveToDocuments } from '../frame/share.ts';
import { page } from '../kit/page.tsx';
import { Spinner } from '../kit/Spinner.tsx';
import { useAction } from '../kit/useAction.ts';
import { receiptImage } from './picture.ts';
import type { Receipt } from './receipt.ts';
import { type Shared, shareReceipt } from './share.ts';
import { Ticket } from './Ticket.tsx';
import { receiptFileName, receiptText } from './text.ts';

/**
 * The import sits inside a function, so this view does not have to load the printing code along
 * with its own.
 */
const PrinterPanel = page<{ r: Receipt }>(() => import('./printing/PrinterPanel.tsx'));

/**
 * What to say after each outcome of sharing. The empty text for `cancelled` also wipes an earlier
 * message, and the status line hides itself while empty.
 */
const SHARED: Record<Shared, string> = {
  shared: 'Shared',
  copied: 'Receipt saved and text copied',
  saved: 'Receipt saved',
  cancelled: '',
};

/** A partner's site sends receipts under its own name. */
function useSender() {
  // Both `wl` and a name are needed for the partner's identity; with one missing, the whole sender
  // falls back to the product's own name and logo, never a mixture.
  const { wl, name, logo } = useBrand();
  const help = useAppInfo()?.web_mob1 ?? '';
  // A partner without a logo gets an empty string, which makes the ticket and the picture write
  // the name in its place. Leaving it undefined would let `receiptImage` fill in the product's
  // logo.
  return wl && name
    ? { name, logo: logo ?? '', help }
    : { name: PRODUCT, logo: '/brand/kavro-logo.png', help };
}

export default function ReceiptView({ r }: { r: Receipt }) {
  const sender = useSender();
  const [message, setMessage] = useState({ text: '', failed: false });
  const [printing, setPrinting] = useState(false);
  // Sets text and failure together, so the colour and icon cannot lag behind the words.
  const say = (text: string, failed = false) => setMessage({ text, failed });

  const share = async () => say(SHARED[await shareReceipt(r, sender)]);
  async function copy() {
    // `copyText` answers whether it worked, and the opposite of that answer marks the message as
    // failed.
    const copied = await copyText(receiptText(r));
    say(copied ? 'Details copied' : 'Could not copy', !copied);
  }
  async function save() {
    const picture = await receiptImage(r, sender);
    if (!picture) return;
    try {
      // The same receipt gives both the picture and the file name; the words depend on what
      // `saveToDocuments` reports.
      say(saveResultMessage(await saveToDocuments(picture, receiptFileName(r))));
    } catch {
      say('Could not save', true);
    }
  }

  const Tick = message.failed ? CircleAlert : CircleCheck;
  return (
    <div className="grid grid-cols-1 gap-3">
      <Ticket r={r} {...sender} />
      <div className="-bottom-5 sticky z-10 -mx-5 grid gap-2 bg-card px-5 pt-1 pb-3">
        <p role="status" className="empty:hidden">
          {message.text && (
            <span
              className={`flex items-center justify-center gap-2 py-1 font-medium text-dense ${message.failed ? 'text-bad' : 'text-ok'}`}
            >
              <Tick aria-hidden className="size-4.5" />
              {message.text}
            </span>
          )}
        </p>
        <div className="grid grid-cols-4 gap-2">
          <Action icon={Share2} word="Share" onClick={share} />
          <Action icon={Copy} word="Copy" onClick={copy} />
          <Action icon={Printer} word="Print" expanded={printing} onClick={() => setPrinting(!printing)} />
          <Action icon={Download} word="Save" onClick={save} />
        </div>
      </div>
      {printing && <PrinterPanel r={r} />}
    </div>
  );
}

interface ActionProps {
  icon: LucideIcon;
  word: string;
  onClick: () => unknown;
  /**
   * Given for a button that opens something. Left undefined, it keeps `aria-expanded` off the
   * button altogether, while false still announces a closed panel.
   */
  expanded?: boolean;
}

/** Turns while it works: a picture may wait for its logos. */
function Action({ icon: Icon, word, onClick, expanded }: ActionProps) {
  // Each button calls the hook for itself, so a slow save turns the spinner on Save and leaves the
  // other three as they are.
  const { busy, run } = useAction();
  return (
    <button
      type="button"
      onClick={() => run(onClick)}
      aria-disabled={busy || undefined}
      aria-busy={busy || undefined}
      aria-expanded={expanded}
      className={`btn relative grid min-h-16 justify-items-center gap-1 rounded-field border py-2.5 font-semibold text-dense transition ${
        expanded ? 'border-brand bg-brand-tint text-brand' : 'border-line hover:border-edge'
      }`}
    >
      {busy ? <Spinner dark /> : <Icon aria-hidden className="size-5 text-brand" />}
      {word}
    </button>
  );
}
