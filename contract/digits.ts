/** The zeros of Urdu, Hindi, Bengali, Punjabi and so on; the other nine digits follow each of them. */
const ZEROS = [...'٠۰०০੦૦୦௦౦೦൦'];

/** The same text with 0 to 9 for the digits that a phone in an Indian language types. */
export const latin_digits = (text: string): string =>
  text.replace(/(?!\d)\p{Nd}/gu, (digit) => {
    const value = digit.charCodeAt(0) - (ZEROS.findLast((zero) => zero <= digit)?.charCodeAt(0) ?? 0);
    return value < 10 ? String(value) : digit;
  });

/** The digits of a text; the first `most` of them, where that is given. */
export const digits_of = (text: string, most?: number): string =>
  latin_digits(text).replace(/\D/g, '').slice(0, most);

/** A number that was copied in groups, as it is printed, is one number; any other text stays as it is. */
export const without_groups = (text: string): string => {
  const number = latin_digits(text).replace(/\s/g, '');
  return /^\d+$/.test(number) ? number : text;
};

/** "12", "-0.5", ".5" or "5."; never "1e3". */
export const is_decimal = (text: string): boolean => /^[+-]?(\d+(\.\d*)?|\.\d+)$/.test(text);
