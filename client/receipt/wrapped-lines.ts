/** How wide a text is in the font at hand. */
export type Measure = (text: string) => number;

// A Bengali letter with its vowel sign is several characters: cut only between whole letters.
export const letters = (text: string) =>
  [...new Intl.Segmenter().segment(text)].map(({ segment }) => segment);

/** Words filled into lines. A word wider than a line keeps one for itself. */
export function filledLines(text: string, width: number, measure: Measure): string[] {
  const lines: string[] = [];
  for (const word of text.trim().split(/\s+/)) {
    const last = lines.at(-1);
    const longer = `${last} ${word}`;
    if (last !== undefined && measure(longer) <= width) lines[lines.length - 1] = longer;
    else lines.push(word);
  }
  return lines;
}

/** The same, with a word that is too wide cut between its letters. */
export const wrappedLines = (text: string, width: number, measure: Measure): string[] =>
  filledLines(text, width, measure).flatMap((line) => {
    if (measure(line) <= width) return line;
    const parts: string[] = [];
    for (const letter of letters(line)) {
      const last = parts.at(-1);
      if (last !== undefined && measure(last + letter) <= width) parts[parts.length - 1] = last + letter;
      else parts.push(letter);
    }
    return parts;
  });
