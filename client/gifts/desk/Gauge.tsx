/**
 * Draws a bar filled up to a value, with an upright line at the mark, both measured on one scale.
 */
interface Props {
  hint: string;
  value: number;
  /** What the value is held against. */
  mark: number;
  scale: number;
  alarming: boolean;
}

export function Gauge({ hint, value, mark, scale, alarming }: Props) {
  // Held within the bar: 30 on a scale of 40 gives 75%, while 50 gives 100% and -5 gives 0%.
  const part = (amount: number) => `${Math.min(1, Math.max(0, amount / scale)) * 100}%`;
  return (
    <div aria-hidden title={hint} className="relative h-2 rounded-full bg-sunk">
      <div
        style={{ width: part(value) }}
        className={`h-full rounded-full transition-all ${alarming ? 'bg-bad' : 'bg-brand'}`}
      />
      <div style={{ left: part(mark) }} className="absolute -inset-y-1 -ml-0.5 w-0.5 bg-ink" />
    </div>
  );
}
