/** Cuts between characters: a face such as 🙂 has two units, and half of it is unreadable. */
export const cut = (text: string, most: number): string => {
  if (text.length <= most) return text;
  // A character has two units at most, so the rest of a very long answer needs no look.
  const characters = Array.from(text.slice(0, 2 * most + 1));
  return characters.length > most ? characters.slice(0, most).join('') : text;
};

export const first_capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);
