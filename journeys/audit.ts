import axe from 'axe-core';
import type { Page, Request } from 'playwright-core';

const WAITING = '.animate-glow, .animate-spin, [aria-busy="true"]';
const NOTHING = ':not(*)';

/** Whether nothing stands in for content and nothing moves, after the browser has drawn what it has. */
async function isStill(waiting: string) {
  await document.fonts.ready;
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
  // What follows the scrolling runs for ever.
  const moves = document
    .getAnimations()
    .some((animation) => animation.timeline === document.timeline && animation.playState === 'running');
  return !moves && ![...document.querySelectorAll(waiting)].some((piece) => piece.checkVisibility());
}

/** Texts that reach out of their boxes, over their neighbours or the edge, when the phone writes in letters of this size. */
async function spilledAt(letters: string): Promise<string[]> {
  const { style } = document.documentElement;
  style.fontSize = letters;
  // Without motion a change still takes a frame.
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
  const spilled: string[] = [];
  const isForTheEar = (box: Element | null): boolean =>
    box !== null && (box.clientWidth === 1 || isForTheEar(box.parentElement));
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    let box = text.parentElement!;
    while (getComputedStyle(box).display === 'inline') box = box.parentElement!;
    // What is cut on purpose has a box that hides the rest, and what is only for the ear stands in one of a single point.
    if (!box.checkVisibility() || getComputedStyle(box).overflowX !== 'visible' || isForTheEar(box)) continue;
    const written = document.createRange();
    written.selectNodeContents(text);
    const [{ left, right, width }, room] = [written.getBoundingClientRect(), box.getBoundingClientRect()];
    // Some fonts draw a letter a little wider than they say.
    if (width > 0 && Math.max(right - room.right, room.left - left) > 2)
      spilled.push(String(text.textContent).trim());
  }
  style.fontSize = '';
  return spilled;
}

/** Judges the pages of a tab that has not opened any yet. Colours count only at rest, so the tab wants no motion. */
export async function auditOf(page: Page) {
  const open = new Set<Request>();
  let asked = 0;
  page.on('request', (request) => {
    if (!['fetch', 'script'].includes(request.resourceType())) return;
    open.add(request);
    asked++;
  });
  page.on('requestfinished', (request) => open.delete(request));
  page.on('requestfailed', (request) => open.delete(request));
  await page.emulateMedia({ reducedMotion: 'reduce' });

  return {
    /** Waits until every answer has come and is drawn, and has led to no further question. */
    async loaded({ showsWaiting = false } = {}) {
      for (const end = Date.now() + 60_000; Date.now() < end; ) {
        const before = open.size === 0 ? asked : undefined;
        if ((await page.evaluate(isStill, showsWaiting ? NOTHING : WAITING)) && asked === before) return;
      }
      const unanswered = [...open].map((request) => request.url());
      throw new Error(
        `${page.url()} does not come to rest. It waits for ${unanswered.join() || 'no answer'}`,
      );
    },

    /** Many people of fifty have their phone write larger. */
    spilled: () => page.evaluate(spilledAt, '150%'),

    /** What seriously hinders somebody who sees badly, uses a keyboard or has the page read aloud. */
    async barriers(): Promise<string[]> {
      if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
      return page.evaluate(async () => {
        const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({
          resultTypes: ['violations'],
          preload: false,
          iframes: false,
        });
        return violations
          .filter(({ impact }) => impact === 'serious' || impact === 'critical')
          .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html} ${node.failureSummary}`));
      });
    },
  };
}
