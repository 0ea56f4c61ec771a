import { latin_digits } from './digits.ts';
import { mobile_in } from './numbers.ts';

/** Cuts between characters: a face such as 🙂 has two units, and half of it is unreadable. */
export const cut = (text: string, most: number): string => {
  if (text.length <= most) return text;
  // A character has two units at most, so the rest of a very long answer needs no look.
  const characters = Array.from(text.slice(0, 2 * most + 1));
  return characters.length > most ? characters.slice(0, most).join('') : text;
};

export const first_capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** What people may be called. Marks count as letters: no name in an Indian script is written without them. */
export const is_name = (text: string): boolean => /^[\p{L}\p{M}\p{Join_Control} .'-]+$/u.test(text);

/** Phones write "D’Souza". */
export const name_in = (typed: string): string => typed.trim().replaceAll('’', "'");

/** Phones put them around the numbers that they copy, to say in which direction these are read. */
const UNSEEN = /[\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g;

/**
 * A text to look for. People read a number out in groups, and copy it with what is dialled before it, and a username with
 * the "@" that lists show.
 */
export const search_text = (text: string): string => {
  const typed = text.replace(UNSEEN, '').trim().replace(/^@/, '');
  const number = latin_digits(typed);
  if (!/^\+?[\d\s-]+$/.test(number)) return typed;
  return mobile_in(number) || (number.includes('-') ? typed : number.replace(/\s/g, ''));
};
