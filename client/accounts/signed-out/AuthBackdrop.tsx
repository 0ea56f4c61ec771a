/*
 * Scatters six faint, slowly moving icons behind the card, only from the `split` breakpoint on,
 * hidden from screen readers and deaf to clicks.
 */
import { IdCard, Landmark, ReceiptText, Smartphone, Tv, Wallet } from 'lucide-react';

/**
 * Icon, top, left. The top is also the React key, so no two rows may share one.
 */
const FLOATING = [
  [Smartphone, '12%', '8%'],
  [Tv, '8%', '82%'],
  [ReceiptText, '46%', '3%'],
  [IdCard, '42%', '92%'],
  [Wallet, '84%', '12%'],
  [Landmark, '86%', '84%'],
] as const;

/** Services floating behind the card. */
export const AuthBackdrop = () => (
  <div
    aria-hidden
    className="pointer-events-none absolute inset-0 hidden overflow-hidden text-brand/25 split:block"
  >
    {FLOATING.map(([Icon, top, left], at) => (
      <Icon
        key={top}
        strokeWidth={1.5}
        className="absolute size-10 animate-[au-float_5s_ease-in-out_infinite_alternate]"
        style={{ top, left, animationDelay: `${at * -900}ms` }}
      />
    ))}
  </div>
);
