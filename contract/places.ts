/** What the directory of PIN codes tells about one. */
export type Place = {
  state: string;
  district: string;
  /** The part of the district; empty where the directory has none. */
  block: string;
  /** The post offices there. */
  areas: string[];
};

const MOST_AREAS = 30;

/** Reads the directory's answer; null when it does not know the PIN code. */
export function place_in(answer: unknown): Place | null {
  const [found] = Array.isArray(answer) ? answer : [];
  const offices: unknown = found?.PostOffice;
  if (!Array.isArray(offices) || !offices[0]) return null;
  const text = (office: Record<string, unknown> | null, name: string) => String(office?.[name] ?? '');
  const [first] = offices;
  const block = text(first, 'Block');
  const names = offices.map((office) => text(office, 'Name')).filter(Boolean);
  return {
    state: text(first, 'State'),
    district: text(first, 'District'),
    block: block.toUpperCase() === 'NA' ? '' : block,
    areas: [...new Set(names)].slice(0, MOST_AREAS),
  };
}

/** An address, its state and its PIN code in a line. An address from an Aadhaar names the others already. */
export const address_line = (parts: readonly string[], between = ', '): string =>
  parts.reduce((line, part) => {
    if (line.toLowerCase().includes(part.toLowerCase())) return line;
    return line ? `${line}${between}${part}` : part;
  }, '');
