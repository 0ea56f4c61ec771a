import { formatMoney } from '../kit/format.ts';
import type { Quote } from './price.ts';

/** What the shop pays and earns. Its place is kept while the price is on its way. */
export const QuoteLine = ({ quote }: { quote: Quote | undefined }) => (
  <p className="min-h-6 text-balance text-soft">
    {quote?.pay && (
      <span className="animate-rise">
        You pay <b className="figures font-semibold text-ink">{formatMoney(quote.pay)}</b>
        {Number(quote.commission) > 0 && (
          <>
            {' '}
            · your commission <b className="figures font-semibold text-ok">{formatMoney(quote.commission)}</b>
          </>
        )}
        {Number(quote.charge) > 0 && (
          <>
            {' '}
            · service charge <b className="figures font-semibold text-ink">{formatMoney(quote.charge)}</b>
          </>
        )}
      </span>
    )}
  </p>
);
