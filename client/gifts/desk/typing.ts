/** Whether every typed word stands somewhere in the texts. */
export function holdsWords(texts: readonly string[], typed: string): boolean {
  const plain = (text: string) => text.toLowerCase().replaceAll('_', ' ');
  const all = plain(texts.join(' '));
  return plain(typed)
    .split(/\s+/)
    .every((word) => all.includes(word));
}
