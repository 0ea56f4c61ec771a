/*
 * Draws a receipt on screen: a tinted header with logos, badge, status and amount, then a tear
 * line and the rows. The status decides the tone, and the tone picks both the colours and, with
 * the sign, the icon. Empty fields leave out their element, so a receipt without status or amount
 * has a shorter header. Rows marked private stay visible here with a note, whereas the picture for
 * the customer drops them.
 */
import { ArrowDownLeft, ArrowUpRight, Check, Clock, type LucideIcon, ReceiptText, X } from 'lucide-react';
import { useState } from 'react';
import { isPrivate, type Receipt, type ReceiptTone, receiptTone, statusWord, titleWords } from './receipt.ts';

/**
 * The class names are written out in full because Tailwind finds them by scanning the source;
 * names joined from pieces, such as `bg-` and a tone, would get no styles.
 */
const LOOKS: Record<ReceiptTone, { head: string; text: string; badge: string }> = {
  ok: { head: 'from-ok-tint', text: 'text-ok', badge: 'bg-ok' },
  bad: { head: 'from-bad-tint', text: 'text-bad', badge: 'bg-bad' },
  wait: { head: 'from-wait-tint', text: 'text-wait', badge: 'bg-wait' },
  plain: { head: 'from-brand-tint', text: 'text-brand', badge: 'bg-brand' },
};

/**
 * The tone comes first: a failed receipt with the sign '+' shows the cross and not an arrow. The
 * sign counts only for a plain tone, such as that of an empty status.
 */
function iconOf(tone: ReceiptTone, sign: string): LucideIcon {
  if (tone !== 'plain') return { ok: Check, bad: X, wait: Clock }[tone];
  // The second key is the true minus sign, not the keyboard hyphen. Any other sign, the empty one
  // included, gets the neutral receipt icon.
  return { '+': ArrowDownLeft, '−': ArrowUpRight }[sign] ?? ReceiptText;
}

interface Props {
  r: Receipt;
  logo: string;
  name: string;
  help: string;
}

/** The receipt as a ticket, with all its rows: it is the seller who looks at it. */
export function Ticket({ r, logo, name, help }: Props) {
  const tone = receiptTone(r.status);
  const look = LOOKS[tone];
  const Icon = iconOf(tone, r.sign);
  // An amount of more than 13 characters, its sign not counted, gets the smaller type: '₹1,250.00'
  // has 9 and stays large. Rows are keyed by position, since a receipt from a result page may
  // repeat a label.
  return (
    <section className="rounded-card border border-line">
      <header
        className={`grid grid-cols-1 justify-items-center rounded-t-card bg-linear-to-b to-card px-4 pt-5 pb-4 text-center ${look.head}`}
      >
        <Logos logo={logo} name={name} svc={r.svc} title={titleWords(r.title)} />
        <span className={`mt-4 grid size-14 place-items-center rounded-full text-card ${look.badge}`}>
          <Icon aria-hidden className="size-7" strokeWidth={2.75} />
        </span>
        {r.status && <p className={`mt-2.5 font-semibold text-dense ${look.text}`}>{statusWord(r.status)}</p>}
        {r.amount && (
          <h3 className={`figures mt-0.5 font-bold ${r.amount.length > 13 ? 'text-3xl' : 'text-4xl'}`}>
            {r.sign}
            {r.amount}
          </h3>
        )}
        <p className="wrap-anywhere mt-1 max-w-full text-soft">{titleWords(r.title)}</p>
      </header>

      <div aria-hidden className="relative border-line border-t-2 border-dashed">
        <span className="absolute -top-3 -left-px h-5.5 w-3 rounded-r-full border border-line border-l-0 bg-card" />
        <span className="absolute -top-3 -right-px h-5.5 w-3 rounded-l-full border border-line border-r-0 bg-card" />
      </div>

      <dl className="divide-y divide-line px-4 pt-2">
        {r.rows.map(([label, value], at) => (
          <div key={at} className="flex justify-between gap-4 py-2.5 text-dense">
            <dt className="wrap-anywhere max-w-1/2 shrink-0 text-soft">
              {label}
              {isPrivate(label) && <span className="block text-faint text-xs">Only you see this</span>}
            </dt>
            <dd className="min-w-0 text-right font-semibold tabular-nums wrap-anywhere">{value}</dd>
          </div>
        ))}
      </dl>
      <p className="px-2 pt-2 pb-4 text-center text-faint text-xs">
        Thank you for using {name}
        {help && ' · '}
        {help && <span className="whitespace-nowrap">Help: {help}</span>}
      </p>
    </section>
  );
}

/**
 * Without a `logo` the name is written instead, and a logo that cannot load shows the name as its
 * alt text, styled to match.
 */
function Logos({ logo, name, svc, title }: { logo: string; name: string; svc: string; title: string }) {
  // Concerns the service's picture alone. Once it fails, the dividing line goes with it, so no
  // stray rule or broken image is left beside the brand.
  const [failed, setFailed] = useState(false);
  return (
    // Logos are drawn for white.
    <div className="flex h-12 items-center gap-3 rounded-field bg-white px-3.5 shadow-card">
      {logo ? (
        <img src={logo} alt={name} className="max-h-8 max-w-36 object-contain font-bold text-black" />
      ) : (
        <b className="font-bold text-black">{name}</b>
      )}
      {svc && !failed && (
        <>
          <span aria-hidden className="h-6 w-px bg-black/15" />
          <img src={svc} alt={title} onError={() => setFailed(true)} className="size-8 object-contain" />
        </>
      )}
    </div>
  );
}
