/** Characters, not halves of them: "₹" and faces are longer than one unit. */
export const cut = (text: string, most: number): string => {
  const characters = Array.from(text);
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
