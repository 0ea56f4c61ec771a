/*
 * Shows the wallet balance with a button that covers it, a link for adding money, and today's sale
 * and earning. Whether the balance is covered is kept in component state and in local storage, so
 * the choice outlasts a reload. The figures come from `home`, which is null until something is
 * known; Figure then gets undefined as its value.
 */
import { Eye, EyeOff, Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import { CLASS } from '../../frame/classes.ts';
import { localStore } from '../../frame/storage.ts';
import { cx } from '../../kit/cx.ts';
import { Figure } from './Figure.tsx';
import type { Home } from './home.ts';

/**
 * Holds '1' for covered and '0' for open. The key carries no username, so the choice isn't kept
 * for each account apart.
 */
const HIDDEN = 'kv_hide_bal';

/** A customer may look over the counter, so the balance can be covered. */
export function WalletCard({ home }: { home: Home | null }) {
  // Read once, at the first render. Anything but '1' leaves the balance open, also when nothing
  // has been stored yet.
  const [hidden, setHidden] = useState(() => localStore.get(HIDDEN) === '1');
  // Stores the state to come, not the present one: with `hidden` true it writes '0' and then opens
  // the balance. Both must change together, or the next visit would start with the wrong one.
  const flip = () => {
    localStore.set(HIDDEN, hidden ? '0' : '1');
    setHidden(!hidden);
  };
  // The icon shows the present state, while the button's label names what a press will do. When
  // covered, a fixed row of dots takes the number's place, so neither its digits nor its length
  // can be read; today's two figures stay in sight.
  const CoverIcon = hidden ? EyeOff : Eye;
  return (
    <section className="wallet-surface flex flex-col justify-between gap-1.5 rounded-card px-4 py-2.5 text-white shadow-lift wide:gap-3 wide:p-5">
      <div>
        <div className="flex flex-wrap items-center justify-between gap-x-3">
          <span className="flex items-center gap-2 font-medium text-dense">
            Wallet balance
            <button
              type="button"
              aria-pressed={hidden}
              aria-label={hidden ? 'Show balance' : 'Hide balance'}
              onClick={flip}
              className="reach rounded-small outline-white"
            >
              <CoverIcon aria-hidden className="size-4.5" />
            </button>
          </span>
          <Link
            to="/user/wallet?tab=add"
            className={cx(
              CLASS.button,
              'home-add mb-1 inline-flex min-h-10 shrink-0 items-center gap-1.5 rounded-full bg-white px-4 font-semibold text-dense outline-white transition wide:mb-0 wide:min-h-11',
            )}
          >
            <Plus aria-hidden className="size-4.5" />
            Add Money
          </Link>
        </div>
        <p className="figures font-semibold text-[min(2rem,9vw)] leading-none tracking-tight wide:text-[2.375rem] wide:leading-tight side:mt-1 side:text-5xl">
          {hidden ? '₹ ••••••' : <Figure value={home?.balance} className="w-[5.5em] bg-white/25" />}
        </p>
      </div>
      <dl className="grid grid-cols-2 divide-x divide-white/20 rounded-field bg-black/20 py-1 wide:py-2.5">
        <Today label="Today's Sale">{home?.today_sele_amt}</Today>
        <Today label="Today's Earning">{home?.today_margin}</Today>
      </dl>
    </section>
  );
}

/**
 * The amount comes in as `children` and is handed to Figure as its value, so a missing one is
 * Figure's to deal with.
 */
const Today = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="px-2 text-center">
    <dt className="text-xs">{label}</dt>
    <dd className="figures font-semibold text-base wide:text-lg">
      <Figure value={children} className="w-20 bg-white/25" />
    </dd>
  </div>
);
