/** A part of the whole as a length, never below `least` percent. */
export const barSize = (part: number, least: number) => `${Math.min(100, Math.max(least, part * 100 || 0))}%`;

export const Bar = ({ part }: { part: number }) => (
  <span className="mt-1 block h-1.5 rounded-full bg-sunk">
    <span className="block h-full rounded-full bg-brand" style={{ width: barSize(part, 2) }} />
  </span>
);
