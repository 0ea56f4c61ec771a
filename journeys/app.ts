import type { Browser, BrowserContextOptions, Page } from 'playwright-core';
import type { SessionUser, UserType } from '../contract/account.ts';
import type { ClientSettings } from '../contract/client-settings.ts';
import type { openSite } from './site.ts';

type Params = Record<string, unknown>;
/** The answer waits so many milliseconds, or until something has happened. */
type Reply = { http?: number; wait?: number | Promise<void> } & Params;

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
 * A tab of the app at the real service, signed in by the token, with what its console complains of.
 */
export async function openTab(
  browser: Browser,
  url: string,
  token?: string,
  { width = 360, theme = 'light', ...options }: Partial<Look> & BrowserContextOptions = {},
) {
  const context = await browser.newContext({
    baseURL: url,
    viewport: { width, height: 740 },
    colorScheme: theme,
    ...options,
  });
  const page = await context.newPage();
  // Only the tab's first page finds the token: who was signed out stays so.
  await page.addInitScript((given) => {
    // The frame of a PDF has no storage.
    if (given && sessionStorage?.length === 0) sessionStorage.setItem('kavro_token', given);
  }, token);
  return { page, context, troubles: troublesOf(page) };
}

/** The same with answers of the test in place of the service. `asked` gathers the calls that the app makes. */
export async function openApp(
  { browser, url }: Pick<Awaited<ReturnType<typeof openSite>>, 'browser' | 'url'>,
  user: SessionUser | null,
  answers: Answers = {},
  look: Partial<Look> = {},
) {
  const { page, context, troubles } = await openTab(browser, url, user ? 'a'.repeat(40) : undefined, look);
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
    // An answer that nobody waits for does not hold up the end of the test.
    if (wait) await (wait instanceof Promise ? wait : new Promise((done) => setTimeout(done, wait).unref()));
    await route
      .fulfill({ status: http, json: { status: true, message: 'OK', results: null, ...answer } })
      .catch(() => {});
  });
  await context.route(`${url}/`, async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replace('<!--settings-->', settingsBlock({ demo: true }));
    await route.fulfill({ response, body });
  });
  return { page, asked, troubles };
}

function troublesOf(page: Page): string[] {
  const troubles: string[] = [];
  page.on('console', (line) => {
    if (['error', 'warning'].includes(line.type())) troubles.push(`${line.text()} ${line.location().url}`);
  });
  page.on('pageerror', (error) => troubles.push(String(error)));
  return troubles;
}
