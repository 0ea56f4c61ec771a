/** Characters, not halves of them: "₹" and faces are longer than one unit. */
export const cut = (text: string, most: number): string => {
  if (text.length <= most) return text;
  // A character has two units at most: the rest of a provider's endless answer needs no look.
  const characters = Array.from(text.slice(0, 2 * most + 1));
  return characters.length > most ? characters.slice(0, most).join('') : text;
};

/** "AIRTEL dth" reads "Airtel Dth". */
export const capitalised = (text: string): string =>
  text.toLowerCase().replace(/(^|\s)\S/g, (first) => first.toUpperCase());

export const first_capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** Looking for tags behind the last ">" would take the square of what stands there. */
export function without_markup(text: string): string {
  const end = text.lastIndexOf('>') + 1;
  return (text.slice(0, end).replace(/<[^>]*>/g, '') + text.slice(end)).trim();
}
