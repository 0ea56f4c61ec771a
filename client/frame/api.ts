import type { ApiAnswer, ClientErrorCode } from '../../contract/answer.ts';
import { busyLabel, quietActions } from './busy-label.ts';
import { keptCalls } from './caches.ts';
import { CLASS } from './classes.ts';
import { endBusyOverlay, showBusyOverlay } from './overlays.ts';
import { timeLimit } from './pause.ts';
import { learnTime } from './time.ts';
import { endReason, tokenStore } from './token.ts';

type Params = Record<string, unknown>;

/** The one way in which a call fails. `message` is written for the person. */
export class ApiError extends Error {
  override name = 'ApiError';
  readonly code: ClientErrorCode | undefined;
  /** 0 when no answer came. */
  readonly http: number;
  readonly data: unknown;

  constructor(message: string, code?: ClientErrorCode, http = 0, data?: unknown) {
    super(message);
    this.code = code;
    this.http = http;
    this.data = data;
  }
}

/** True when the service, or the way to it, refused with one of these codes. */
export const failedWith = (failure: unknown, ...codes: ClientErrorCode[]): failure is ApiError =>
  failure instanceof ApiError && failure.code !== undefined && codes.includes(failure.code);

/** Nobody knows what became of such a call. */
export const unanswered = (failure: unknown) =>
  failedWith(failure, 'NETWORK', 'BAD_RESPONSE', 'SERVER_ERROR');

/** Nothing that was typed is wrong, as far as anybody knows. */
export const notRefused = (failure: unknown) => unanswered(failure) || failedWith(failure, 'OFFLINE');

let sessionEnded = () => {};

/** The session provider learns here that the service refused the token. */
export function setSessionEndHandler(handler: () => void) {
  sessionEnded = handler;
}

const bearer = (token: string | null): Record<string, string> =>
  token ? { Authorization: `Bearer ${token}` } : {};

/** Above the longest sale, which asks two providers and gives each 45 seconds. */
const PATIENCE = 120_000;
/** Files take long on a weak line, and so do some jobs of the office. */
const LONG_PATIENCE = 900_000;
/** Besides the office: PAAM takes the papers of an application in its own time. */
const SLOW_MODULES = ['admin', 'paampan'];

/** A phone that changes its cell may never hear that its line was cut, so the wait has an end. */
async function post(module: string, token: string | null, body: FormData | string) {
  // Later nobody could say whether the call had left.
  if (navigator.onLine === false) throw new ApiError('No internet. Nothing was sent.', 'OFFLINE');
  return fetch(`/portal_api/${module}.php`, {
    method: 'POST',
    headers:
      typeof body === 'string' ? { 'Content-Type': 'application/json', ...bearer(token) } : bearer(token),
    body,
    signal: timeLimit(typeof body !== 'string' || SLOW_MODULES.includes(module) ? LONG_PATIENCE : PATIENCE),
  });
}

async function answerOf(sent: Promise<Response>): Promise<{ answer: ApiAnswer; http: number }> {
  let http: number;
  let text: string;
  try {
    const response = await sent;
    learnTime(response);
    http = response.status;
    text = await response.text();
  } catch (failure) {
    if (failure instanceof ApiError) throw failure;
    throw new ApiError('Network error. Please check your internet connection.', 'NETWORK');
  }
  try {
    const answer = JSON.parse(text);
    if (answer !== null && typeof answer === 'object') return { answer, http };
  } catch {}
  throw new ApiError('Unexpected server response.', 'BAD_RESPONSE', http);
}

/** A late refusal of an earlier token must not sign out the person who came after. */
function endSession(refused: string | null) {
  const token = tokenStore.get();
  if (token && token !== refused) return;
  // The next call is refused as well.
  if (document.querySelector(`.${CLASS.saleEnd}`)) return;
  if (token) endReason.set('session');
  tokenStore.clear();
  sessionEnded();
}

async function apiFetch(module: string, action: string, params: Params): Promise<ApiAnswer> {
  const token = tokenStore.get();
  const { answer, http } = await answerOf(post(module, token, JSON.stringify({ action, ...params })));
  const code = answer.code as ClientErrorCode | undefined;
  if (http === 401 || code === 'UNAUTHORIZED' || code === 'BAD_TOKEN') endSession(token);
  // In the administration these codes speak of somebody else's account.
  if (module !== 'admin') {
    if (code === 'ACTIVATION_REQUIRED') window.dispatchEvent(new Event('kavro:activate'));
    if (code === 'KYC_REQUIRED') window.dispatchEvent(new Event('kavro:kyc'));
  }
  if (answer.status === false) {
    throw new ApiError(answer.message || 'Request failed', code, http, answer.results);
  }
  return answer;
}

async function whileBusy<Result>(label: string, delay: number, call: () => Promise<Result>): Promise<Result> {
  showBusyOverlay(label, delay);
  try {
    return await call();
  } finally {
    endBusyOverlay();
  }
}

/** The whole answer, for actions that add keys beside their results. */
export async function callApiEnvelope(
  module: string,
  action: string,
  params: Params = {},
): Promise<ApiAnswer> {
  const { _quiet, ...sent } = params;
  if (_quiet === true || quietActions.has(action)) return apiFetch(module, action, sent);
  const label = busyLabel(module, action);
  return whileBusy(label, label === 'Loading' ? 1_500 : 250, () => apiFetch(module, action, sent));
}

/**
 * Asks the service for one action and gives its results; fails with `ApiError`. The screen is covered while it runs,
 * unless the action is a quiet one or `_quiet: true` is given (it is not sent).
 */
export async function callApi<Results = unknown>(
  module: string,
  action: string,
  params: Params = {},
): Promise<Results> {
  return (await callApiEnvelope(module, action, params)).results as Results;
}

/** Shares one answer among all who ask the same within `maxAge`. */
export function callApiCached<Results = unknown>(
  module: string,
  action: string,
  params: Params = {},
  maxAge = 300_000,
): Promise<Results> {
  const key = `${tokenStore.get() ?? ''}|${module}.${action}|${JSON.stringify(params)}`;
  const kept = keptCalls.get(key);
  if (kept && Date.now() - kept.at < maxAge) return kept.results as Promise<Results>;
  const call = { at: Date.now(), results: callApi<Results>(module, action, params) };
  keptCalls.set(key, call);
  call.results.catch(() => {
    if (keptCalls.get(key) === call) keptCalls.delete(key);
  });
  return call.results;
}

/** Sends a form with files. Its answer never ends the session. */
export function uploadApi<Results = unknown>(
  module: string,
  action: string,
  form: FormData,
): Promise<Results> {
  form.set('action', action);
  return whileBusy('Uploading, please wait', 250, async () => {
    const { answer, http } = await answerOf(post(module, tokenStore.get(), form));
    if (answer.status === false) {
      throw new ApiError(answer.message || 'Upload failed', answer.code, http);
    }
    return answer.results as Results;
  });
}

/** A picture that only this person may see, as an object address; whoever asked releases it. */
export async function fetchApiImage(module: string, action: string, params: Params = {}): Promise<string> {
  const sent = post(module, tokenStore.get(), JSON.stringify({ action, ...params }));
  const response = await sent.catch(() => null);
  if (response?.ok && response.headers.get('Content-Type')?.startsWith('image/'))
    return URL.createObjectURL(await response.blob());
  const { answer, http } = await answerOf(sent);
  throw new ApiError(answer.message || 'Could not load the picture.', answer.code, http);
}
