/*
 * Serves the UAT desk: the state of the cases, a run of one case, and the document. A run passes
 * the guard, looks the case up by id and either calls it with checked values or, where the case
 * has no call of its own, goes to token_case. State and document are read back from logged calls,
 * found by the case id in order_id. Neither of those two goes through the guard.
 */
import type { UatCase, UatResult, UatState } from '../../../contract/biller-desk.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, param_map } from '../../frame/input.ts';
import { own, text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import type { MkAnswer } from '../../routing/mobikwik/client.ts';
import { masked } from '../../routing/mobikwik/exchange.ts';
import { mk_base, mk_ready, mk_test_host, NOT_READY, on_test_host } from '../../routing/mobikwik/settings.ts';
import { mk_token_sample, replace_token } from '../../routing/mobikwik/token.ts';
import { read_answer, read_payment } from '../../routing/mobikwik/wire.ts';
import { logged_calls } from './calls.ts';
import { type Fields, mk_uat_cases } from './uat-cases.ts';
import { mk_uat_doc } from './uat-document.ts';

/** The kit's sample numbers must never reach production. */
async function mk_uat_guard(): Promise<void> {
  if (!(await on_test_host()))
    throw bad_input(
      `UAT tests run only on the MobiKwik test host (${mk_test_host() || 'none is configured'}).`,
    );
  if (!(await mk_ready())) throw bad_input(NOT_READY);
}

/**
 * An amount has one to seven digits and up to two decimals, so 1500.50 passes while 1500.505 and
 * an empty box do not. A plan code may be empty and may hold spaces.
 */
const FORMS: Record<string, RegExp> = { amt: /^\d{1,7}(\.\d{1,2})?$/, planCode: /^[\w. -]{0,120}$/ };

/**
 * Only names that the case has samples for are taken over; other sent names are ignored. The
 * samples are copied first, so an edited run does not alter them.
 */
function mk_uat_params(samples: Fields, sent: Map<string, string>): Fields {
  const values = { ...samples };
  for (const name of Object.keys(samples).filter((one) => sent.has(one))) {
    values[name] = sent.get(name)!.trim();
    if (!(FORMS[name] ?? /^[\w@.-]{0,120}$/).test(values[name]))
      throw bad_input(`The value of "${name}" is not valid.`);
  }
  return values;
}

/**
 * The first of payment word, bill and balance that is found ends the line. With none of them it is
 * just "success:true".
 */
function summary({ ok, data, code, message }: MkAnswer): string {
  if (!ok) return `success:false ${code} ${message}`.trim();
  const balance = text_in(data, 'balance');
  const found =
    read_payment(data).word || (Array.isArray(data) ? 'bill found' : balance && `balance ${balance}`);
  return `success:true ${found}`.trim();
}

async function token_case(id: string): Promise<UatResult> {
  const right = id === 'U01';
  const { body, http, error } = await (right
    ? replace_token(id)
    : mk_token_sample('not-the-client-secret', id));
  // U01 passes when success is true, the wrong secret when it is exactly false. An answer without
  // a success field passes neither.
  return { id, ok: read_answer(body).success === right, http, summary: cut(masked(body) || error, 160) };
}

async function mk_uat_run(id: string, sent: Map<string, string>): Promise<UatResult> {
  await mk_uat_guard();
  const found = own(await mk_uat_cases(), id);
  if (!found) throw bad_input('Unknown test case.');
  // Unless a case brings its own rule, a pending answer also passes, but not with an HTTP status
  // of 500 or above.
  const { samples = {}, call, passes = ({ ok, pending, http }) => ok || (pending && http < 500) } = found;
  if (!call) return token_case(id);
  // Any sent parameter counts as an edit, even one equal to its sample.
  const answer = await call({ id, values: mk_uat_params(samples, sent), edited: sent.size > 0 });
  // Silence is no proof of anything.
  return { id, ok: answer.http > 0 && passes(answer), http: answer.http, summary: summary(answer) };
}

async function mk_uat_overview(): Promise<UatCase[]> {
  const lines: UatCase[] = [];
  for (const [id, { title }] of Object.entries(await mk_uat_cases())) {
    const [last] = await logged_calls(['order_id = ?', id], 1);
    lines.push({
      id,
      point: Number(id.slice(1)),
      title,
      last_run: last?.created_at ?? null,
      http: last?.http_code ?? null,
      response: last ? cut(masked(last.response), 140) : null,
    });
  }
  return lines;
}

export const uat_actions: Actions = {
  async mk_uat_state() {
    // Cases without samples are left out, so the defaults list only what can be edited.
    const samples = Object.entries(await mk_uat_cases()).flatMap(([id, one]) =>
      one.samples ? [[id, one.samples]] : [],
    );
    const state: UatState = {
      cases: await mk_uat_overview(),
      defaults: Object.fromEntries(samples),
      uat_host: await on_test_host(),
      host: await mk_base(),
    };
    return out(true, 'Successfully', state);
  },

  async mk_uat_run() {
    const result = await mk_uat_run(param('case'), param_map('params'));
    // Written after the run, so a run refused with an error adds no line here.
    await admin_log(await acting(), 'mk_uat_run', result.id, { ok: result.ok });
    return out(true, 'Successfully', result);
  },

  async mk_uat_doc() {
    const full = param('full') === '1';
    if (full) await admin_log(await acting(), 'mk_uat_doc', 'unmasked');
    const file = `KAVRO-UAT-${today()}${full ? '-unmasked' : ''}.html`;
    return out(true, 'Successfully', { html: await mk_uat_doc(full), file });
  },
};
