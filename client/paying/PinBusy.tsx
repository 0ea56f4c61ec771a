import { CLASS } from '../frame/classes.ts';
import { cx } from '../kit/cx.ts';

/** While the payment runs. By its class the frame knows not to show a waiting layer of its own, nor to reload. */
export const PinBusy = ({ title, amount, note }: { title: string; amount?: string; note: string }) => (
  <div
    role="status"
    className={cx(
      CLASS.ownGo,
      CLASS.saleEnd,
      'col-start-1 row-start-1 flex animate-rise flex-col items-center justify-center text-center',
    )}
  >
    <span aria-hidden className="relative grid size-22 place-items-center">
      <span className="absolute inset-0 animate-spin rounded-full border-3 border-brand-tint border-t-brand" />
      <img src="/brand/kavro-icon.png" alt="" className="size-12 rounded-field" />
    </span>
    <h2 className="mt-6 text-balance font-semibold text-xl">{title}</h2>
    {amount && <p className="figures font-semibold text-4xl">{amount}</p>}
    <p className="mt-2 text-soft">
      Please wait
      <span aria-hidden>
        {[0, 200, 400].map((delay) => (
          <span key={delay} className="animate-glow" style={{ animationDelay: `${delay}ms` }}>
            .
          </span>
        ))}
      </span>
    </p>
    <span aria-hidden className="mt-5 h-1 w-40 overflow-hidden rounded-full bg-brand-tint">
      <span className="block h-full w-2/5 animate-[kv-go-slide_1.3s_ease-in-out_infinite] rounded-full bg-brand" />
    </span>
    <p className="mt-4 min-h-11 text-balance text-dense text-faint">{note}</p>
  </div>
);
