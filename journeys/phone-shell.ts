import type { Page } from 'playwright-core';

declare global {
  var shellCalls: unknown[][];
  var pressBack: () => void;
}

/** The phone app around the page: it writes down what it is asked for. */
export function shell() {
  globalThis.shellCalls = [];
  const plugin = (name: string, answers: Record<string, (options: never) => unknown>) =>
    Object.fromEntries(
      Object.entries(answers).map(([method, answer]) => [
        method,
        async (options: never) => {
          shellCalls.push([`${name}.${method}`, options]);
          return answer(options);
        },
      ]),
    );
  const addListener = (_: string, listener: () => void) => {
    globalThis.pressBack = listener;
  };
  Object.assign(globalThis, {
    Capacitor: {
      isNativePlatform: () => true,
      Plugins: {
        App: { addListener, ...plugin('App', { exitApp: () => {} }) },
        Browser: plugin('Browser', { open: () => {} }),
        Filesystem: plugin('Filesystem', { writeFile: () => ({ uri: 'file:///kept' }) }),
        // Whoever is asked where a file should go thinks better of it.
        Share: plugin('Share', { share: () => Promise.reject(new Error('Share canceled')) }),
      },
    },
  });
}

/** What the shell was asked for since the last look. */
export const calls = (page: Page) => page.evaluate(() => shellCalls.splice(0));
