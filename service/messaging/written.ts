import { write_json } from '../frame/json.ts';
import { escape_html } from '../frame/text.ts';

/** Encodes everything but letters, digits and "-._~". */
export const url_encoded = (text: string): string =>
  encodeURIComponent(text.toWellFormed()).replace(
    /[!'()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`,
  );

const in_json = (text: string): string => write_json(text).slice(1, -1);

/** How a value is written into a body of this `Content-Type`, so that the gateway reads what we mean. */
export function writer_for(content_type: string): (text: string) => string {
  if (/json/i.test(content_type)) return in_json;
  return /xml/i.test(content_type) ? escape_html : url_encoded;
}

/** Every form in which the text may stand in a request or its answer; some programs write "/" in JSON as "\\/". */
export function written_forms(text: string): string[] {
  const json = in_json(text);
  const forms = [text, encodeURIComponent(text), url_encoded(text), json, json.replaceAll('/', '\\/')];
  return [...new Set([...forms, escape_html(text)])].filter(Boolean);
}

/**
 * Fills every "@" with a name behind it. One pass, for a value may itself hold such a word. Where one name begins
 * another, the first of them counts.
 */
export function filled(
  text: string,
  values: Record<string, unknown>,
  write = (value: string) => value,
): string {
  const names = Object.keys(values).join('|');
  return names
    ? text.replace(new RegExp(`@(${names})`, 'g'), (_, name) => write(String(values[name])))
    : text;
}
