/** The digits of a text; the first `most` of them, where that is given. */
export const digits_of = (text: string, most?: number): string => text.replace(/\D/g, '').slice(0, most);
