import { CopyButton } from './CopyButton.tsx';

/** A code that somebody reads out or passes on, with its name. Nothing where there is none. */
export function CopyLine({ label, value }: { label: string; value: string }) {
  if (!value) return null;
  return (
    <p className="flex items-center gap-3">
      <span className="flex min-w-0 flex-1 flex-wrap items-baseline gap-x-3">
        <span className="text-dense text-soft">{label}</span>
        <b translate="no" className="selectable wrap-anywhere min-w-0 font-semibold text-lg tabular-nums">
          {value}
        </b>
      </span>
      <CopyButton text={value} label={`Copy ${label}`} />
    </p>
  );
}
