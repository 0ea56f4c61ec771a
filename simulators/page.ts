/*
 * Builds the page on which a person reads what the simulated companies and phones received and
 * chooses how a company answers next. page takes messages, calls and companies from the desk,
 * narrows messages, calls and panels by the search text, and joins the HTML that the smaller
 * functions return. Lists that change while the page is open go through live with a fixed id,
 * apart from the forms around them. Nothing is stored here; choices are posted to /next.
 */
import type { Company } from './company.ts';
import { choosable, type Desk, find_calls, find_messages, readable } from './desk.ts';
import { html_page, live, options, safe, time, without_keys } from './html.ts';
import { OUTCOMES, PLAIN_OUTCOMES } from './outcomes.ts';
import type { Answer } from './visit.ts';
import type { Call, Delivery } from './world.ts';

/** The one-time code in a text that brings one. */
function one_time_code(text: string): string | undefined {
  // Without one of these words, a text counts only if it is nothing but four to eight digits.
  if (!/\b(otp|code|verif\w*)\b/i.test(text) && !/^\d{4,8}$/.test(text)) return undefined;
  // Skips digits that belong to an amount or a longer word: "OTP for Rs 1500.00 is 4821." gives
  // 4821, because 1500 is followed by a point and a digit, while the point after 4821 ends the
  // sentence.
  return /(?<![\w.,])\d{4,8}(?!\w|[.,]\d)/.exec(text)?.[0];
}

/**
 * A text that is only the code is shown once, as the code. The code goes in unescaped because the
 * pattern lets through digits alone.
 */
function message_item({ to, text, at, via }: Delivery) {
  const code = one_time_code(text);
  return `<li><p class="head"><b>${safe(to)}</b><span>${safe(via)}</span>${time(at)}</p>
    ${code ? `<p class="code">${code}</p>` : ''}
    ${code === text ? '' : `<p class="text">${safe(text)}</p>`}</li>`;
}

const call_item = ({ provider, method, url, body, at }: Call) =>
  `<li><p class="head"><b>${safe(provider)}</b><span>${safe(method)}</span>${time(at)}</p>
    <p class="wire">${safe(readable(without_keys(url)))}</p>
    ${body && `<p class="wire">${safe(without_keys(body.slice(0, 1000)))}</p>`}</li>`;

function choices(desk: Desk) {
  const companies = choosable(desk).sort((one, other) => by_alphabet(one.label, other.label));
  // Falls back to the bare name when a choice was made for a company that is not in the choosable
  // list.
  const label = (name: string) => companies.find((company) => company.name === name)?.label ?? name;
  const outcomes = Object.entries(OUTCOMES);
  const plain = outcomes.filter(([name]) => PLAIN_OUTCOMES.some((outcome) => outcome === name));
  // Whatever PLAIN_OUTCOMES does not name lands here, so a new entry in OUTCOMES shows up under
  // "Orders" by itself. The comparison is by identity and works because both lists share the
  // entries of one Object.entries call.
  const orders = outcomes.filter((entry) => !plain.includes(entry));
  // Undo posts the company with an empty outcome. Its button has an id per company so that the
  // page's script can give it the focus again after the list is replaced.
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
        <optgroup label="Orders">${options(orders)}</optgroup></select></label>
      <button class="main">Choose</button>
    </form>
    ${live('chosen', chosen, 'Everybody answers as usual.')}`;
}

/**
 * A const below its first mention: choices may use it because it runs only when page is called,
 * after the module has loaded.
 */
const by_alphabet = new Intl.Collator('en').compare;

/** Who looks for a company has just used its service, and may not know its name. */
const heading = ({ serves, label }: Company) => (serves ? [serves, label] : [label]);

/** A company's own part of the page, folded up: there are many. */
function panel(company: Company, about: string) {
  const { name, guide, panel } = company;
  if (!guide && !panel) return '';
  // A company without serves yields one text, which becomes the main title; label is then
  // undefined and the small print is left out.
  const [service = '', label] = heading(company);
  const rows = guide?.map(([ask, outcome]) => `<tr><th>${safe(ask)}</th><td>${safe(outcome)}</td></tr>`);
  return `<details class="panel" id="panel-${name}"><summary><span>${safe(service)}</span>${label ? `<small>${safe(label)}</small>` : ''}</summary>
    ${rows ? `<h3>How to ask for each outcome</h3><table>${rows.join('')}</table>` : ''}
    ${panel?.(about) ?? ''}</details>`;
}

export function page(desk: Desk, about = ''): Answer {
  // Sorts a copy, by service and then label, so the desk's own order stays as it is.
  const companies = desk.companies.toSorted((one, other) =>
    by_alphabet(heading(one).join(), heading(other).join()),
  );
  // The match is case-sensitive, and an empty search keeps everything. It runs before the cut to
  // fifty, so older messages can be found.
  const messages = find_messages(desk).filter(({ to, text }) => `${to} ${text}`.includes(about));
  const body = `<header><h1>Outside world</h1><p>What phones, mailboxes and providers see of this demo.</p>
  <form class="search"><label>Show only<input type="search" name="about" value="${safe(about)}" placeholder="Number, address or order" autocomplete="off"></label></form>
  <form method="post" action="/forget"><button>Clear all</button></form>
  <nav><a href="#next">What happens next</a><a href="#companies">Companies</a><a href="#provider-calls">Provider calls</a></nav></header>
<p id="notice" role="status"></p>
<main>
  <section class="messages"><h2>Messages</h2>
    ${live('messages', messages.slice(0, 50).map(message_item), 'No message yet. One-time codes appear here.')}</section>
  <section id="next"><h2>What happens next</h2>${choices(desk)}</section>
  <section id="companies"><h2>Companies</h2>${companies.map((company) => panel(company, about)).join('')}</section>
  <section id="provider-calls"><h2>Provider calls</h2>
    ${live('calls', find_calls(desk, about).slice(0, 50).map(call_item), 'No call yet.')}</section>
</main>
<script src="/page.js"></script>`;
  const answer = html_page('Outside world', body);
  // Scripts may come only from this server, so an inline script would not run; that is why the
  // page loads /page.js. Images may also be data: addresses.
  const policy = "default-src 'self'; img-src 'self' data:; frame-ancestors 'none'";
  return { ...answer, headers: { ...answer.headers, 'content-security-policy': policy } };
}
