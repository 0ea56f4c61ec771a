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

/** Waits until the heading is there. */
export const heading = (within: Place, name: string) =>
  within.getByRole('heading', { name, exact: true }).waitFor();

const pinPad = (page: Page) => page.getByRole('dialog', { name: 'Transaction PIN' });

export async function tapPin(page: Page, pin: string) {
  for (const digit of pin) await tap(pinPad(page), digit);
}

/** The same from a keyboard. */
export const typePin = (page: Page, pin: string) => pinPad(page).pressSequentially(pin);
