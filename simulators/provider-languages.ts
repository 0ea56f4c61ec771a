import { type Answer, json } from './visit.ts';

type Fields = Record<string, string>;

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
  if (provider === 'three') answer.body = answer.body.replace(/"txid":"(\d+)"/, '"txid":$1');
  return answer;
}

/** Provider one calls back with a query, two with a form, three with JSON. */
export function write_callback(provider: string, address: URL, fields: Fields): Request {
  if (provider === 'two') return new Request(address, { method: 'POST', body: new URLSearchParams(fields) });
  if (provider === 'three') {
    const headers = { 'content-type': 'application/json' };
    return new Request(address, { method: 'POST', headers, body: JSON.stringify(fields) });
  }
  const url = new URL(address);
  for (const [name, value] of Object.entries(fields)) url.searchParams.set(name, value);
  return new Request(url);
}
