import { api_credentials } from '../frame/api-credentials.ts';
import { type HttpResult, http_call } from '../frame/http.ts';

/** The number under which the service's address and login are kept. */
export const PLANAPI = 52;

type Login = { base: string; username: string; password: string };

async function login(): Promise<Login> {
  const { api_url, username, password } = await api_credentials(PLANAPI);
  return {
    base: String(api_url ?? '').replace(/\/$/, ''),
    username: String(username ?? ''),
    password: String(password ?? ''),
  };
}

/** Where each question goes, and what it calls our login. */
const QUESTIONS = {
  OperatorFetchNew: { user: 'ApiUserID', password: 'ApiPassword', seconds: 30 },
  MobileRechargePlan: { user: 'apimember_id', password: 'api_password', seconds: 25 },
  RofferCheck: { user: 'apimember_id', password: 'api_password', seconds: 25 },
  DthOperatorFetch: { user: 'apimember_id', password: 'api_password', seconds: 25 },
};

/** Asks the service for mobile operators, plans and offers; null when it has no address here. */
export async function ask_planapi(
  question: keyof typeof QUESTIONS,
  fields: Record<string, string>,
): Promise<HttpResult | null> {
  const { base, username, password } = await login();
  if (!base) return null;
  const names = QUESTIONS[question];
  const query = new URLSearchParams({ [names.user]: username, [names.password]: password, ...fields });
  const address = `${base}/api/Mobile/${question}?${query}`;
  return http_call('GET', address, null, ['Accept: application/json'], names.seconds);
}
