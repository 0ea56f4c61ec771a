import { filledLines, letters, type Measure, wrappedLines } from '../../receipt/wrapped-lines.ts';

/** Loses two letters at a time until it fits or is down to `floor` letters. */
export function shortened(text: string, width: number, measure: Measure, floor = 4): string {
  const kept = letters(text);
  while (kept.length > floor && measure(kept.join('')) > width) kept.splice(-2);
  // A blank at the end would push a centred name aside.
  return kept.join('').trimEnd();
}

/** Two lines of a sentence; of a third only the first word. */
export function sentenceLines(text: string, width: number, measure: Measure): string[] {
  const lines = filledLines(text, width, measure);
  return lines.length < 3 ? lines : [...lines.slice(0, 2), `${lines[2]!.split(' ')[0]}…`];
}

/** Three lines are printed whole, for the PIN code stands last. */
export function addressLines(address: string, width: number, measure: Measure): string[] {
  const lines = wrappedLines(address, width, measure);
  if (lines.length <= 3) return lines;
  const third = letters(lines[2]!);
  while (third.length && measure(`${third.join('')}…`) > width) third.pop();
  return [...lines.slice(0, 2), `${third.join('')}…`];
}
