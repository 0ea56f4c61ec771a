/*
 * Builds a complete HTML page with its style inline and an empty icon, so that showing it needs no
 * further file. Title and body go in unescaped: callers must escape what they put there.
 */
import { Page } from '../../frame/answer.ts';
import { escape_html } from '../../frame/text.ts';

const STYLE = `body{margin:0;min-height:100vh;display:grid;place-content:center;gap:12px;padding:0 24px;text-align:center;
font:16px/1.5 system-ui,sans-serif;background:#f4f7f7;color:#0b1f1d}h1,p{margin:0}h1{font-size:22px}
a{padding:12px;color:#0f766e;font-weight:600}
@media(prefers-color-scheme:dark){body{background:#08121a;color:#e9f3f2}a{color:#2cc7b5}}`;

/** What a browser shows for a moment between the app and a gateway. With `on_to` it goes there at once. */
export function small_page(title: string, body: string, on_to?: string): Page {
  // Stands beside the 303 and its Location, for a browser that shows the body instead of following
  // them.
  const refresh = on_to ? `<meta http-equiv="refresh" content="0;url=${escape_html(on_to)}">` : '';
  const html = `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
${refresh}<title>${title}</title><link rel="icon" href="data:,"><style>${STYLE}</style></head>
<body>${body}</body></html>`;
  return new Page(html, 'text/html; charset=utf-8', on_to ? 303 : 200, on_to ? { Location: on_to } : {});
}
