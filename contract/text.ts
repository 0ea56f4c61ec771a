import { latin_digits } from './digits.ts';

/** Cuts between characters: a face such as 🙂 has two units, and half of it is unreadable. */
export const cut = (text: string, most: number): string => {
  if (text.length <= most) return text;
  // A character has two units at most, so the rest of a very long answer needs no look.
  const characters = Array.from(text.slice(0, 2 * most + 1));
  return characters.length > most ? characters.slice(0, most).join('') : text;
};

export const first_capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/**
 * A text to look for. People read a number out in groups, and copy it with the country before it, and a username with
 * the "@" that lists show.
 */
export const search_text = (text: string): string => {
  const typed = text.trim().replace(/^@/, '');
  const number = latin_digits(typed);
  return /^\+?[\d\s]+$/.test(number) ? number.replace(/\s/g, '').replace(/^\+?91(?=[6-9]\d{9}$)/, '') : typed;
};
