import { formatMoney } from '../../kit/format.ts';

const ABOVE = ['bg-wait', 'bg-wait/70', 'bg-wait/50', 'bg-wait/30'];

/** How Hubble's discount is shared: the buyer first, then those above him, the company last. */
export const ShareBar = ({ parts }: { parts: ReadonlyArray<readonly [label: string, rupees: number]> }) => (
  <div aria-hidden className="flex h-3 gap-0.5 overflow-hidden rounded-full bg-sunk">
    {parts.map(
      ([label, amount], at) =>
        amount > 0 && (
          <span
            key={at}
            title={`${label}: ${formatMoney(amount)}`}
            style={{ flexGrow: amount * 100 }}
            className={at === 0 ? 'bg-brand' : at === parts.length - 1 ? 'bg-edge' : ABOVE[at - 1]}
          />
        ),
    )}
  </div>
);

/** An amount that is a loss when it is below 0. */
export const Kept = ({ rupees }: { rupees: number }) => (
  <span className={rupees < 0 ? 'text-bad' : ''}>{formatMoney(rupees)}</span>
);
