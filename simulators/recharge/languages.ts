import { type Answer, type Fields, json } from '../visit.ts';
import type { Report } from '../world.ts';

export const PROVIDERS = ['one', 'two', 'three'] as const;

const xml_text = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/** Provider two speaks XML, three sends its ids as bare numbers; `format` asks for another form. */
export function write_answer(provider: string, format: string | undefined, fields: Fields): Answer {
  const form = format ?? (provider === 'two' ? 'xml' : 'json');
  if (form === 'form') return { body: new URLSearchParams(fields).toString() };
  if (form === 'xml') {
    const elements = Object.entries(fields).map(([name, value]) => `<${name}>${xml_text(value)}</${name}>`);
    return {
      headers: { 'content-type': 'text/xml' },
      body: `<?xml version="1.0" encoding="UTF-8"?>\n<response>${elements.join('')}</response>`,
    };
  }
  const answer = json(fields);
  return provider === 'three'
    ? { ...answer, body: answer.body.replace(/"txid":"(\d+)"/, '"txid":$1') }
    : answer;
}

/** Provider one calls back with a query, two with a form, three with JSON. */
export const write_callback = (provider: string, fields: Fields): Report =>
  provider === 'two' ? { form: fields } : provider === 'three' ? { json: fields } : { query: fields };
