import { choosable, type Desk, find_calls, find_messages, find_orders, readable } from './desk.ts';
import { NUMBER_ENDINGS, OUTCOMES, PLAIN_OUTCOMES } from './outcomes.ts';
import { PROVIDERS } from './provider-languages.ts';
import type { Order } from './recharge-provider.ts';
import type { Call, Delivery } from './world.ts';

const safe = (text: string) => text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

const clock = new Intl.DateTimeFormat('en-GB', { timeStyle: 'medium', timeZone: 'Asia/Kolkata' });
const time = (at: string) => `<time datetime="${at}">${clock.format(new Date(at))}</time>`;

/** A provider's own key is nobody else's business, not even on a screen that only its owner sees. */
const without_keys = (text: string) =>
  text
    .replace(/((?:key|password)=)[^&\s]+/gi, '$1***')
    .replace(/("\w*(?:key|password)":")[^"]+/gi, '$1***')
    .replace(/\/[0-9a-f]{32}\b/g, '/***');

/** The one-time code in a text that brings one. */
function one_time_code(text: string): string | undefined {
  if (!/\b(otp|code|verif\w*)\b/i.test(text) && !/^\d{4,8}$/.test(text)) return undefined;
  return /(?<![\w.,])\d{4,8}(?!\w|[.,]\d)/.exec(text)?.[0];
}

function message_item({ to, text, at, via }: Delivery) {
  const code = one_time_code(text);
  return `<li><p class="head"><b>${safe(to)}</b><span>${safe(via)}</span>${time(at)}</p>
    ${code ? `<p class="code">${code}</p>` : ''}
    ${code === text ? '' : `<p class="text">${safe(text)}</p>`}</li>`;
}

const LOOKS = { SUCCESS: 'ok', PENDING: 'wait', FAILED: 'bad' } as const;

function order_item(order: Order) {
  const { provider, number, amount, operator, state, calls, txid, callback, at } = order;
  const report = (status: string, label: string) =>
    `<button name="status" value="${status}" id="${status}-${txid}">${label}</button>`;
  const reports = [
    state === 'PENDING' ? report('success', 'Report success') : '',
    state === 'FAILED' ? '' : report('failed', 'Report failure'),
  ].join('');
  return `<li${calls > 1 ? ' class="twice"' : ''}>
    <p class="head"><b>${safe(number)}</b><span class="amount">₹${safe(amount)}</span>
      <span class="state ${LOOKS[state]}">${state.toLowerCase()}</span>${time(at)}</p>
    <p class="text">Provider ${provider}, operator ${safe(operator)}, order ${safe(order.order)}</p>
    ${calls > 1 ? `<p class="alarm">This order arrived ${calls} times</p>` : ''}
    ${callback ? `<p class="text">Reported, answer ${safe(callback)}</p>` : ''}
    ${reports && `<form method="post" action="/callback"><input type="hidden" name="provider" value="${provider}"><input type="hidden" name="order" value="${safe(order.order)}">${reports}</form>`}
  </li>`;
}

const call_item = ({ provider, method, url, body, at }: Call) =>
  `<li><p class="head"><b>${safe(provider)}</b><span>${safe(method)}</span>${time(at)}</p>
    <p class="wire">${safe(readable(without_keys(url)))}</p>
    ${body && `<p class="wire">${safe(without_keys(body.slice(0, 1000)))}</p>`}</li>`;

/** A part that the page's script replaces when it has changed. */
const live = (id: string, items: string[], empty: string) =>
  `<ul class="list" id="${id}" data-live>${items.join('') || `<li class="empty">${empty}</li>`}</ul>`;

const options = (entries: Iterable<readonly [string, string]>) =>
  [...entries].map(([value, label]) => `<option value="${value}">${label}</option>`).join('');

function choices(desk: Desk) {
  const companies = choosable(desk);
  const label = (name: string) => companies.find((company) => company.name === name)?.label ?? name;
  const outcomes = Object.entries(OUTCOMES);
  const plain = outcomes.filter(([name]) => PLAIN_OUTCOMES.some((outcome) => outcome === name));
  const orders = outcomes.filter((entry) => !plain.includes(entry));
  const chosen = desk.world.choices().map(
    ({ company, outcome, times }) => `<li><form method="post" action="/next" class="chosen">
        <span>${label(company)}: ${times === 1 ? 'the next request' : `each of the next ${times} requests`} ${OUTCOMES[outcome]}</span>
        <input type="hidden" name="provider" value="${company}">
        <button name="outcome" value="" id="undo-${company}">Undo</button></form></li>`,
  );
  return `<form method="post" action="/next" class="fields">
      <label>Who answers<select name="provider">${options(companies.map(({ name, label }) => [name, label]))}</select></label>
      <label>The next request<select name="outcome">
        <optgroup label="Anybody">${options(plain)}</optgroup>
        <optgroup label="Recharge orders">${options(orders)}</optgroup></select></label>
      <button class="main">Choose</button>
    </form>
    ${live('chosen', chosen, 'Everybody answers as usual.')}
    <details><summary>Numbers that choose by themselves</summary><table>
      ${[...NUMBER_ENDINGS].map(([ending, outcome]) => `<tr><th>… ${ending}</th><td>${OUTCOMES[outcome]}</td></tr>`).join('')}
      <tr><th>others</th><td>${OUTCOMES.success}</td></tr></table></details>`;
}

function callback_settings({ callbacks }: Desk) {
  const known = PROVIDERS.map((name) => {
    const { address, after } = callbacks.habit(name);
    const text = address ? `${safe(without_keys(address))}, after ${after} s` : 'never, it knows no address';
    return `<li><p class="text">Provider ${name} reports: ${text}</p></li>`;
  });
  return `<details><summary>Where providers report</summary>${live('reports', known, '')}
    <form method="post" action="/settings" class="fields">
      <label>Provider<select name="provider">${options(PROVIDERS.map((name) => [name, `Provider ${name}`]))}</select></label>
      <label>Callback address<input name="callback" autocomplete="off"></label>
      <label>Seconds after the order<input name="after" inputmode="numeric" value="5"></label>
      <button>Save</button></form></details>`;
}

export function page(desk: Desk, about = ''): string {
  const messages = find_messages(desk).filter(({ to, text }) => `${to} ${text}`.includes(about));
  return `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>Outside world</title><link rel="icon" href="data:,"><link rel="stylesheet" href="/page.css"></head>
<body>
<header><h1>Outside world</h1><p>What phones, mailboxes and providers see of this demo.</p>
  <form class="search"><label>Show only<input type="search" name="about" value="${safe(about)}" placeholder="Number, address or order" autocomplete="off"></label></form>
  <form method="post" action="/forget"><button>Clear all</button></form></header>
<p id="notice" role="status"></p>
<main>
  <section class="messages"><h2>Messages</h2>
    ${live('messages', messages.slice(0, 50).map(message_item), 'No message yet. One-time codes appear here.')}</section>
  <section><h2>What happens next</h2>${choices(desk)}${callback_settings(desk)}</section>
  <section><h2>Recharge orders</h2>
    ${live('orders', find_orders(desk, about).slice(0, 30).map(order_item), 'No order yet.')}</section>
  <section><h2>Provider calls</h2>
    ${live('calls', find_calls(desk, about).slice(0, 50).map(call_item), 'No call yet.')}</section>
</main>
<script src="/page.js"></script></body></html>`;
}
