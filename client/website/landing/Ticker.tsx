import { TICKER } from '../page-content.ts';

/** The second copy follows the first, so that the loop has no seam. */
export const Ticker = () => (
  <div aria-hidden className="lp-fade overflow-hidden border-line border-y py-4">
    <div className="lp-ticker flex w-max">
      {[...TICKER, ...TICKER].map((name, at) => (
        <span key={at} className="flex items-center gap-3 pr-7 font-medium text-soft">
          <span className="size-1.5 rounded-full bg-brand" />
          {name}
        </span>
      ))}
    </div>
  </div>
);
