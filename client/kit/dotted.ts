type Part = string | number | false | null | undefined;

/** The parts that say something, in one line: "Airtel · Delhi". */
export const dotted = (...parts: Part[]) => parts.filter(Boolean).join(' · ');
