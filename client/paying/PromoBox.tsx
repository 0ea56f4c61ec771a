/*
 * Lets a customer apply a promo code before paying, and shows a closed button, an open box with a
 * field and offers, or the claimed code. The claim, the error and the busy state come from
 * usePromo; whether the box is open and what is typed belong to PromoEntry. A typed code and a
 * tapped offer go the same way through `apply`, which closes the box on success. PromoBox calls
 * the hook itself, while PromoEntry takes its result from an owner.
 */
import { ChevronRight, Wallet, X } from 'lucide-react';
import { useId, useState } from 'react';
import { as_promo_code, type PromoOffer, SHORTEST_CODE } from '../../contract/promo.ts';
import { callApi } from '../frame/api.ts';
import { Button } from '../kit/Button.tsx';
import { cx } from '../kit/cx.ts';
import { controlLook, FieldNote } from '../kit/Field.tsx';
import { IconButton } from '../kit/IconButton.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { type Promo, type PromoOrder, usePromo } from './usePromo.ts';

function Ticket({ done = false }) {
  // The fill finds its gradient by id across the whole document. With a fixed id, two tickets on
  // one page would share the colours of the first, whatever their `done` says.
  const id = useId();
  return (
    <svg aria-hidden viewBox="0 0 44 32" className="h-8 w-11 shrink-0">
      <linearGradient id={id} y2="1">
        <stop stopColor={done ? '#16a34a' : '#f59e0b'} />
        <stop offset="1" stopColor={done ? '#0d9488' : '#ec4899'} />
      </linearGradient>
      <path
        d="M5 2h34a4 4 0 0 1 4 4v6a4 4 0 0 0 0 8v6a4 4 0 0 1-4 4H5a4 4 0 0 1-4-4v-6a4 4 0 0 0 0-8V6a4 4 0 0 1 4-4"
        fill={`url(#${id})`}
      />
      <g fill="none" stroke="white" strokeLinecap="round" strokeLinejoin="round">
        <path d="M30 5v22" strokeDasharray="2 3" />
        <path d={done ? 'm11 16 4 4 8-8' : 'm12 21 10-10M13 11.5v1M21 19.5v1'} strokeWidth="2.5" />
      </g>
      <path d="m36 6 1 2 2 1-2 1-1 2-1-2-2-1 2-1z" fill="white" />
    </svg>
  );
}

/**
 * Has no border colour of its own: the claimed box adds border-ok, the open and the closed one
 * border-edge.
 */
const FRAME = 'rounded-field border border-dashed';

/** Where a code is applied before a payment. While it is `hidden` it keeps its code for the order that is being typed. */
export function PromoBox({ hidden = false, ...order }: PromoOrder & { hidden?: boolean }) {
  // Called before `hidden` is looked at, so the claim lives on while nothing is drawn. PromoEntry
  // does unmount then, and comes back closed with an empty field.
  const promo = usePromo(order);
  return hidden ? null : <PromoEntry promo={promo} />;
}

/** The same for an owner that stays while the box comes and goes. */
export function PromoEntry({ promo }: { promo: Promo }) {
  const { service, amount, claim, busy } = promo;
  const [open, setOpen] = useState(false);
  const [code, setCode] = useState('');
  const { data } = useLoad(
    () => callApi<PromoOffer[]>('promo', 'offers', { service, _quiet: true }),
    [service],
  );
  // There is no data until the answer arrives, and the type given to callApi checks nothing at run
  // time. Anything but a list counts as no offers, so the button says "Tap to add it" and the map
  // below still works.
  const offers = Array.isArray(data) ? data : [];
  // Written as a negation so that NaN waits too; `amount <= 0` would be false for it and let it
  // through.
  const waits = busy || !(amount > 0);
  // For the typed code only. An offer needs no check of its length, so its button looks at `waits`
  // alone.
  const ready = !waits && code.length >= SHORTEST_CODE;

  function close() {
    setOpen(false);
    setCode('');
    // An error left behind would show up again under the closed button.
    promo.forgetError();
  }
  // A refused code leaves the box open with its text, next to the error. After success the box is
  // reset, so removing the claim later leads back to the closed button and not to the old code.
  const apply = async (chosen: string) => (await promo.apply(chosen)) && close();

  // Stands after all the hooks, which have to run in the same order with a claim or without. While
  // the promo is stale the bonus is dimmed but stays readable.
  if (claim)
    return (
      <div role="status" className={cx(FRAME, 'border-ok bg-ok-tint py-2 pl-3')}>
        <div className="flex items-center gap-2.5">
          <Ticket done />
          <p className="min-w-0 flex-1">
            <b className="block truncate font-semibold">{claim.code}</b>
            <span className="text-sm text-soft">Promo applied</span>
          </p>
          <p className={cx('text-right transition', promo.stale && 'opacity-50')}>
            <span className="block text-sm text-soft">You get</span>
            <b className="figures font-semibold text-lg text-ok">₹{claim.bonus}</b>
          </p>
          <IconButton icon={X} label="Remove promo code" onClick={promo.remove} className="-ml-2" />
        </div>
        <p className="mt-1 flex items-center gap-1.5 text-sm text-soft">
          <Wallet aria-hidden className="size-3.5 shrink-0" />
          Added to your wallet after this succeeds
        </p>
      </div>
    );
  // The error has one place in each state: inside the box while it is open, under the button while
  // it is closed. So an error that comes up with the box shut is seen as well.
  return (
    <div>
      {open ? (
        <div className={cx(FRAME, 'grid grid-cols-1 gap-2 border-edge bg-card p-2')}>
          <div className="flex items-center gap-1.5">
            <Ticket />
            <input
              // biome-ignore lint/a11y/noAutofocus: it was asked for; with offers to tap, the keyboard would cover them
              autoFocus={offers.length === 0}
              aria-label="Promo code"
              placeholder="ENTER CODE"
              autoCapitalize="characters"
              autoComplete="off"
              value={code}
              onChange={(event) => {
                // The field keeps the converted code, so the length test, the display and the
                // request all work on the same text.
                setCode(as_promo_code(event.target.value));
                // The error was about the code as it stood before this change.
                promo.forgetError();
              }}
              onKeyDown={(event) => {
                if (event.key !== 'Enter') return;
                // In a payment's form the key would pay.
                event.preventDefault();
                // The same condition as the button's. Enter has been held back from the form by
                // now, so a code that is too short does nothing at all instead of sending the
                // form.
                if (ready) void apply(code);
              }}
              className={cx(controlLook, 'min-w-0 px-2! placeholder:text-sm')}
            />
            <Button
              kind="plain"
              className="w-16 shrink-0 px-0!"
              disabled={!ready}
              onClick={() => apply(code)}
            >
              {busy ? '…' : 'Apply'}
            </Button>
            <IconButton icon={X} label="Close" onClick={close} className="-mx-1.5" />
          </div>
          {/* Above the offers: with the phone's keyboard open there is no room below them. */}
          <FieldNote hint={!(amount > 0) && 'Enter the amount first.'} error={promo.error} />
          {offers.map((offer) => (
            <button
              key={offer.code}
              type="button"
              disabled={waits}
              onClick={() => apply(offer.code)}
              className="wrap-anywhere min-h-11 rounded-field bg-sunk px-3 py-2 text-left text-dense transition hover:bg-brand-tint disabled:opacity-60"
            >
              <b className="mr-1 font-semibold">{offer.code}</b>{' '}
              <span className="text-soft">{offer.title || offer.benefit}</span>
            </button>
          ))}
        </div>
      ) : (
        <button
          type="button"
          onClick={() => setOpen(true)}
          className={cx(FRAME, 'flex w-full items-center gap-2.5 border-edge bg-card px-3 py-2 text-left')}
        >
          <Ticket />
          <span className="flex-1">
            <b className="block font-semibold">Have a promo code?</b>{' '}
            <span className="text-sm text-soft">
              {offers.length > 0
                ? `${offers.length} offer${offers.length > 1 ? 's' : ''} for you`
                : 'Tap to add it'}
            </span>
          </span>
          <ChevronRight aria-hidden className="size-5 text-soft" />
        </button>
      )}
      {!open && <FieldNote error={promo.error} />}
    </div>
  );
}
