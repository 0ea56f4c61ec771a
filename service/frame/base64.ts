const LETTERS = { base64: /^[A-Za-z0-9+/]*$/, base64url: /^[\w-]*$/ };

export type Base64Form = keyof typeof LETTERS;

/** Null for what is no Base64; Node's own reader skips what it does not know. Blanks and line breaks may stand in it. */
export function from_base64(text: string, form: Base64Form = 'base64'): Buffer | null {
  const padded = text.replace(/[\t\r\n ]/g, '');
  const letters = padded.replace(/={1,2}$/, '');
  const whole = letters === padded ? letters.length % 4 !== 1 : padded.length % 4 === 0;
  return whole && LETTERS[form].test(letters) ? Buffer.from(letters, form) : null;
}
