import type { ComponentType } from 'react';
import { pause } from './pause.ts';

/** Brings the file that holds a screen. */
export type Load<Props = object> = () => Promise<{ default: ComponentType<Props> }>;

// biome-ignore lint/suspicious/noExplicitAny: each screen has properties of its own, and `screenOf` gives them back
const screens = new Map<Load<any>, ComponentType<any>>();
const fetching = new Map<unknown, Promise<void>>();

/** The screen, when its file has arrived. */
export const screenOf = <Props>(load: Load<Props>): ComponentType<Props> | undefined => screens.get(load);

/** Fetches a screen's file once. After a failure the next call tries again. */
export function fetchScreen<Props>(load: Load<Props>): Promise<void> {
  const begun = fetching.get(load);
  if (begun) return begun;
  const arrival = load()
    .then((module) => {
      // A failed load that the update watcher has dealt with comes as nothing; the error boundary must know it.
      if (!module) throw new Error('Failed to fetch dynamically imported module');
      screens.set(load, module.default);
    })
    .catch((failure) => {
      fetching.delete(load);
      throw failure;
    });
  fetching.set(load, arrival);
  return arrival;
}

/** The pages that are being waited for. */
export const arriving = new Set<Promise<void>>();

/** Waits until the pages on the screen are drawn. One may bring another inside it. */
export async function pagesDrawn() {
  while (arriving.size > 0) {
    await Promise.all(arriving);
    await pause(20);
  }
}
