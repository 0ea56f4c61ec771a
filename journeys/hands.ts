// How a person finds things on a page and works them.

import type { Locator, Page } from 'playwright-core';

export type Place = Page | Locator;

export const button = (within: Place, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });

export const field = (within: Place, label: string) => within.getByLabel(label, { exact: true });

export const region = (within: Place, name: string) => within.getByRole('region', { name, exact: true });

export const tap = (within: Place, name: string | RegExp) => button(within, name).click();

export async function fill(within: Place, fields: Record<string, string>) {
  for (const [label, value] of Object.entries(fields)) await field(within, label).fill(value);
}

/** Waits until the text is there. */
export const reads = (within: Place, text: string | RegExp) => within.getByText(text).first().waitFor();

/** All amounts that somebody reads there, from the top. */
export const amountsIn = async (place: Locator) => (await place.innerText()).match(/₹[\d,.]+/g);

/** Waits until the heading is there. */
export const heading = (within: Place, name: string) =>
  within.getByRole('heading', { name, exact: true }).waitFor();

/** Waits until what the page shows has also set its timers and listeners. It needs no clock, which may stand still. */
export const settled = (page: Page) =>
  page.evaluate(async () => {
    const { port1, port2 } = new MessageChannel();
    for (let turn = 0; turn < 3; turn += 1)
      await new Promise((done) => {
        port1.onmessage = done;
        port2.postMessage(null);
      });
  });

/** Puts the app away, or back before somebody's eyes. */
export const turn = (page: Page, hidden: boolean) =>
  page.evaluate((now) => {
    Object.defineProperty(document, 'hidden', { configurable: true, value: now });
    document.dispatchEvent(new Event('visibilitychange'));
  }, hidden);

/** In the camera or on another page. This phone has no sensor, so the app lock closes and opens by itself. */
export const awayForTwoMinutes = (page: Page) =>
  page.evaluate(() => {
    localStorage.kavro_lock = '1';
    const now = Date.now;
    for (const hidden of [true, false]) {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      Date.now = hidden ? () => now() - 120_000 : now;
      document.dispatchEvent(new Event('visibilitychange'));
    }
  });

/** Waits until what slides in has arrived. What turns for ever, such as a spinner, is not waited for. */
export const atRest = (place: Locator) =>
  place.evaluate(async (element) => {
    const ending = element
      .getAnimations({ subtree: true })
      .filter(({ effect }) => effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY);
    await Promise.allSettled(ending.map(({ finished }) => finished));
  });

/** Does something and waits for words that stay only a moment: the page itself looks out for them. */
export async function glimpses(page: Page, words: RegExp, act: () => Promise<unknown>) {
  const lookout = await page.evaluateHandle((wanted) => {
    const state = { seen: false };
    const observer = new MutationObserver(() => {
      state.seen = wanted.test(document.body.textContent);
      if (state.seen) observer.disconnect();
    });
    observer.observe(document.body, { subtree: true, childList: true, characterData: true });
    return state;
  }, words);
  await act();
  await page.waitForFunction((state) => state.seen, lookout);
}

const pinPad = (page: Page) => page.getByRole('dialog', { name: 'Transaction PIN' });

export async function tapPin(page: Page, pin: string) {
  for (const digit of pin) await tap(pinPad(page), digit);
}

/** The same from a keyboard. */
export const typePin = (page: Page, pin: string) => pinPad(page).pressSequentially(pin);
