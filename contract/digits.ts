/** The digits of a text; the first `most` of them, where that is given. */
export const digits_of = (text: string, most?: number): string => text.replace(/\D/g, '').slice(0, most);

/** "12", "-0.5", ".5" or "5."; never "1e3". */
export const is_decimal = (text: string): boolean => /^[+-]?(\d+(\.\d*)?|\.\d+)$/.test(text);
