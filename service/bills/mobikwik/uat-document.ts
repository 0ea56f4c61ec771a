/*
 * Builds one HTML page that shows a logged call for each UAT case, with its curl command, bodies
 * and response, followed by fixed answers to functional questions. mk_uat_doc walks the cases,
 * last_run picks the logged row for a case, and exchange turns that row into headed blocks. The
 * code takes its rows from the log and runs no case itself. The full flag travels from the page
 * down to exchange, where it decides whether tokens and the client id are masked.
 */
import { long_time, now } from '../../frame/clock.ts';
import { read_json } from '../../frame/json.ts';
import { escape_html } from '../../frame/text.ts';
import { masked, shortened } from '../../routing/mobikwik/exchange.ts';
import { mk_base, mk_cfg } from '../../routing/mobikwik/settings.ts';
import { NO_SUCH_PAYMENT, read_answer } from '../../routing/mobikwik/wire.ts';
import { type LoggedCall, logged_calls } from './calls.ts';
import { mk_uat_cases, shows_bill } from './uat-cases.ts';

/**
 * The keys are printed as headings just as they stand, so their numbers are typed by hand and not
 * counted from the cases. The waiting times are plain text too: changing a time-out elsewhere does
 * not change what is written here.
 */
const QUESTIONS = {
  '15. Handling of Pending cases': [
    'An answer with the status SUCCESSPENDING or RECHARGESUCCESSPENDING, or with the code 500, 900 or E500, is pending.',
    'The wallet stays debited until the status check decides. The customer reads that the payment is being processed.',
    'RECHARGESUCCESS then completes the order; RECHARGEFAILURE fails it and refunds the wallet once.',
  ],
  '16. Handling of Timeout cases': [
    'We wait 40 seconds for an answer and 10 seconds for the connection.',
    'A time-out or an unreadable answer is handled as pending. The payment is never sent again.',
    `When the status check answers "${NO_SUCH_PAYMENT}", the order is failed and refunded.`,
  ],
  '17. Interval for status check on Pending / Timeout cases': [
    'The first status check is made no earlier than 15 minutes after the payment.',
    'It is repeated no more often than every 15 minutes, for up to 10 days.',
    'After that the administrator settles the order.',
  ],
  '18. Handling of Token expiry': [
    'The token is stored on the server with its expiry time and used for all calls.',
    'It is renewed once, under a lock, when it has under 10 minutes left or an answer says 401.',
    'After a 401 the request is repeated once, with the same reqid.',
  ],
};

/**
 * Where read_json gives null the text is shown as it came, so an error message in place of a body
 * still prints.
 */
function pretty(text: string): string {
  const value = read_json(text);
  return value === null ? text : JSON.stringify(value, null, 2);
}

/**
 * A single quote cannot be escaped inside single quotes in a shell, so the string is closed, an
 * escaped quote added and the string reopened: it's becomes 'it'\''s'.
 */
const quoted = (text: string) => `'${text.replaceAll("'", "'\\''")}'`;

function exchange(row: LoggedCall, full: boolean): string {
  const hide = (text: string) => (full ? text : masked(text, 'token|clientId'));
  // The token call shows its plain body in the command. The other calls show the encrypted body
  // there, with the plain one in a block of its own.
  const encrypted = row.endpoint !== 'token';
  const command = [
    `curl --location ${quoted(row.url)}`,
    `--header 'Content-Type: application/json'`,
    ...(encrypted && row.auth
      ? [`--header ${quoted(`Authorization: ${full ? row.auth : shortened(row.auth)}`)}`]
      : []),
    `--data ${quoted(encrypted ? row.encrypted_request : hide(row.plain_request))}`,
  ];
  const parts = [
    ['Request URL', row.url],
    ['Complete cURL request (including headers)', command.join(' \\\n')],
    ['Request body - decrypted (plain)', hide(pretty(row.plain_request))],
    ...(encrypted ? [['Request body - encrypted', row.encrypted_request]] : []),
    [`Response (HTTP ${row.http_code})`, hide(pretty(row.response || row.error))],
  ];
  // Only the text is escaped; the headings are fixed words and the HTTP code.
  return parts.map(([head, text = '']) => `<h3>${head}</h3><pre>${escape_html(text)}</pre>`).join('\n');
}

function has_bill({ response }: LoggedCall): boolean {
  const { success, data } = read_answer(response);
  return shows_bill({ ok: success === true, data });
}

/**
 * With no bill among the rows read, U07 falls back to its first row and loses the "Successful run"
 * line.
 */
async function last_run(id: string, full: boolean): Promise<string> {
  // The test host shows a bill only now and then.
  const rows = await logged_calls(['order_id = ?', id], id === 'U07' ? 600 : 1);
  const good = id === 'U07' ? rows.find(has_bill) : undefined;
  const row = good ?? rows[0];
  if (!row) return '<p><i>Not run yet.</i></p>';
  // The log time is printed only when the chosen row is not the first one returned.
  const earlier = row === rows[0] ? '' : ` <i>(logged ${row.created_at})</i>`;
  return (good ? `<p>Successful run${earlier}</p>` : '') + exchange(row, full);
}

/** One page that opens in a word processor or a browser. Only the `full` one shows tokens and the client id. */
export async function mk_uat_doc(full: boolean): Promise<string> {
  const about = [
    ...(full ? ['<b>Unmasked copy</b>'] : []),
    `Test host: ${escape_html(await mk_base())}`,
    `key version ${escape_html(await mk_cfg('key_version'))}`,
    `generated ${long_time().slice(0, 11).replaceAll('-', ' ')} ${now().slice(11, 16)}`,
  ];
  const cases: string[] = [];
  // U07 becomes heading 7, as Number drops the leading zero. The cases are awaited one by one,
  // which keeps their order.
  for (const [id, { title }] of Object.entries(await mk_uat_cases()))
    cases.push(`<h2>${Number(id.slice(1))}. ${title}</h2>\n${await last_run(id, full)}`);
  const answers = Object.entries(QUESTIONS).map(
    ([head, lines]) =>
      `<h2>${head}</h2><ul>${lines.map((line) => `<li>${escape_html(line)}</li>`).join('')}</ul>`,
  );
  return `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><title>KAVRO UAT</title>
<style>body{font:11pt Calibri,Arial,sans-serif;margin:2em}h3{font-size:11pt;margin:1em 0 .3em}
pre{font:9pt Consolas,monospace;white-space:pre-wrap;word-break:break-all;background:#f3f3f3;padding:8px;margin:0}</style>
</head><body>
<h1>UAT document - KAVRO</h1>
<p>${about.join(' · ')}</p>
${cases.join('\n')}
<h1>Functional questions</h1>
${answers.join('\n')}
</body></html>`;
}
