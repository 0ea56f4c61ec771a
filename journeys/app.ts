import type { Page } from 'playwright-core';
import type { SessionUser, UserType } from '../contract/account.ts';
import type { ClientSettings } from '../contract/client-settings.ts';
import type { openSite } from './site.ts';

type Params = Record<string, unknown>;
type Reply = { http?: number; wait?: number } & Params;

/** What the service answers, by "module.action". Everything else succeeds with nothing in it. */
export type Answers = Record<string, (params: Params) => Reply>;

export type Look = { width: number; theme: 'light' | 'dark' };

export const person = (usertype: UserType, more: Partial<SessionUser> = {}): SessionUser => ({
  user_id: 7,
  username: 'RT0007',
  owner_name: 'Asha Verma',
  shop_name: 'Asha Telecom',
  mobile_no: '9000000007',
  email_id: 'asha@example.com',
  usertype,
  plan_name: 'Silver',
  kyc_status: 'Completed',
  activated: true,
  photo_url: '',
  balance: '1250.00',
  ...more,
});

/** As the service writes it into the app page. */
const settingsBlock = (settings: ClientSettings) =>
  `<script type="application/json" id="kavro-settings">${JSON.stringify(settings)}</script>`;

/**
 * A tab of the app with somebody signed in, or nobody. `asked` gathers the calls that it makes, `troubles` what its
 * console complains of.
 */
export async function openApp(
  { browser, url }: Awaited<ReturnType<typeof openSite>>,
  user: SessionUser | null,
  answers: Answers = {},
  { width = 360, theme = 'light' }: Partial<Look> = {},
) {
  const context = await browser.newContext({
    baseURL: url,
    viewport: { width, height: 740 },
    colorScheme: theme,
  });
  const asked: ({ call: string } & Params)[] = [];
  const all: Answers = {
    'auth.session': () => (user ? { results: { user } } : { http: 401, status: false, code: 'AUTH' }),
    ...answers,
  };
  await context.route('**/portal_api/*.php', async (route) => {
    const module = /(\w+)\.php$/.exec(route.request().url())![1];
    const { action, ...params } = route.request().postDataJSON() as Params;
    const call = `${module}.${action}`;
    asked.push({ call, ...params });
    const { http = 200, wait = 0, ...answer } = all[call]?.(params) ?? {};
    if (wait) await new Promise((done) => setTimeout(done, wait));
    await route
      .fulfill({ status: http, json: { status: true, message: 'OK', results: null, ...answer } })
      .catch(() => {});
  });

  await context.route(`${url}/`, async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replace('<!--settings-->', settingsBlock({ demo: true }));
    await route.fulfill({ response, body });
  });

  const page = await context.newPage();
  if (user) await signIn(page);
  return { page, asked, troubles: troublesOf(page) };
}

/** Leaves a token in the tab before the app first looks for one. */
async function signIn(page: Page) {
  await page.goto('/version.json');
  await page.evaluate(() => sessionStorage.setItem('kavro_token', 'a'.repeat(40)));
}

function troublesOf(page: Page): string[] {
  const troubles: string[] = [];
  page.on('console', (line) => {
    if (['error', 'warning'].includes(line.type())) troubles.push(`${line.text()} ${line.location().url}`);
  });
  page.on('pageerror', (error) => troubles.push(String(error)));
  return troubles;
}
