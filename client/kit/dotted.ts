/** The parts that say something, in one line: "Airtel · Delhi". */
export const dotted = (...parts: unknown[]) => parts.filter(Boolean).join(' · ');
