import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import type { PlanRateRow } from '../../../contract/team.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { ImageWithFallback } from '../../logos/Logo.tsx';

/** Rates and prices, side by side where there is room. */
export const Lines = ({ children }: { children: ReactNode }) => (
  <ul className="grid grid-cols-[repeat(auto-fill,minmax(min(100%,340px),1fr))] items-start gap-2 *:rounded-card *:bg-card *:shadow-card">
    {children}
  </ul>
);

const TONES = { commission: 'text-ok', charge: 'text-wait', none: 'text-soft' };

interface Props {
  mark: ReactNode;
  title: string;
  note: string;
  /** Colours the figure, and a dot before the note. */
  tone?: PlanRateRow['effect'];
  figure: string;
  unit?: string;
  end?: ReactNode;
}

/** What it is at the left, what it earns or costs at the right. */
export const Line = ({ mark, title, note, tone, figure, unit, end }: Props) => (
  <span className="flex min-h-16 items-center gap-3 px-3.5 py-2.5">
    {mark}
    <span className="min-w-0 flex-1">
      {/* It floats, so that a long note goes on below it. */}
      <span className="float-right ml-2 max-w-3/5 text-right">
        <b className={`figures block font-semibold text-lg leading-5.5 ${tone ? TONES[tone] : ''}`}>
          {figure}
        </b>
        {unit && <span className="block text-faint text-xs">{unit}</span>}
      </span>
      <b className="block font-semibold">{title}</b>
      <span className="block whitespace-pre-line text-sm text-soft">
        {tone && (
          <span aria-hidden className={`mr-1.5 inline-block size-2 rounded-full bg-current ${TONES[tone]}`} />
        )}
        {note}
      </span>
    </span>
    {end}
  </span>
);

/** A picture, or the icon where there is none. */
export function Mark({ icon, color, src }: { icon: LucideIcon; color: string; src?: string }) {
  const tile = <IconTile icon={icon} color={color} size={36} />;
  return src ? <ImageWithFallback src={src} fallback={tile} /> : tile;
}

interface GroupProps {
  mark?: ReactNode;
  title: string;
  note?: string;
  count?: number;
  children: ReactNode;
}

export const Group = ({ mark, title, note, count, children }: GroupProps) => (
  <section aria-label={title} className="grid grid-cols-1 gap-2">
    <header className="flex items-center gap-3 px-1 pt-1">
      {mark}
      <div className="min-w-0">
        <h3 className="font-semibold">
          {title} <span className="font-normal text-faint tabular-nums">{count}</span>
        </h3>
        {note && <p className="text-sm text-soft">{note}</p>}
      </div>
    </header>
    {children}
  </section>
);
