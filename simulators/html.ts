import type { Answer, Fields } from './visit.ts';

export const safe = (text: string | number): string =>
  String(text).replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

const clock = new Intl.DateTimeFormat('en-GB', { timeStyle: 'medium', timeZone: 'Asia/Kolkata' });
const calendar = new Intl.DateTimeFormat('en-GB', {
  day: 'numeric',
  month: 'short',
  timeZone: 'Asia/Kolkata',
});

/** In India, with the day when it is another one. */
export function time(at: string) {
  const moment = new Date(at);
  const day = calendar.format(moment);
  const shown = day === calendar.format(new Date()) ? '' : `${day}, `;
  return `<time datetime="${at}">${shown}${clock.format(moment)}</time>`;
}

/** A provider's own key is nobody else's business, not even on a screen that only its owner sees. */
export const without_keys = (text: string) =>
  text
    .replace(/((?:key|password|secret|token)=)[^&\s]+/gi, '$1***')
    .replace(/("\w*(?:key|password|secret|token)":")[^"]+/gi, '$1***')
    .replace(/\/[0-9a-f]{32}\b/g, '/***');

/** A list that the page's script replaces when it has changed. */
export const live = (id: string, items: string[], empty: string) =>
  `<ul class="list" id="${id}" data-live>${items.join('') || `<li class="empty">${empty}</li>`}</ul>`;

export const options = (entries: Iterable<readonly [string, string]>) =>
  [...entries].map(([value, label]) => `<option value="${value}">${label}</option>`).join('');

export const state = (look: 'ok' | 'wait' | 'bad', word: string) =>
  `<span class="state ${look}">${safe(word)}</span>`;

/** A button that posts these fields. Its id lets the keyboard keep its place when the list is replaced. */
export function button(label: string, action: string, fields: Fields = {}): string {
  const hidden = Object.entries(fields).map(
    ([name, value]) => `<input type="hidden" name="${safe(name)}" value="${safe(value)}">`,
  );
  const id = safe([action, ...Object.values(fields)].join('-').replace(/\s/g, ''));
  return `<form method="post" action="${safe(action)}">${hidden.join('')}<button id="${id}">${safe(label)}</button></form>`;
}

export const buttons = (...each: string[]) => `<div class="buttons">${each.join('')}</div>`;

export const html_page = (title: string, body: string): Answer => ({
  headers: { 'content-type': 'text/html; charset=utf-8' },
  body: `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>${safe(title)}</title><link rel="icon" href="data:,"><link rel="stylesheet" href="/page.css"></head>
<body>${body}</body></html>`,
});

/** What a person sees in place of a company's own page: a bank's form, a store, a payment. */
export const stand_in_page = (title: string, content: string): Answer =>
  html_page(
    title,
    `<section class="stand-in"><h1>${safe(title)}</h1><p class="text">A simulated page. Nothing here is real.</p>${content}</section>`,
  );
