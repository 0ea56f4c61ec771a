import { CLASS } from './classes.ts';
import { newReaders } from './readers.ts';

// The two layers that cover the app: "busy" while a call runs that the person waits for, and "go" while he is taken
// to an outside page. All calls share one busy layer. `OverlayLayer` draws what stands here.

const SHOWN_AT_LEAST = 600;

export type Go = { title: string; subtitle: string };
type Shown = { busy: string | null; go: Go | null };

let shown: Shown = { busy: null, go: null };
const readers = newReaders();

let calls = 0;
let label = '';
let shownAt = 0;
let showing: ReturnType<typeof setTimeout> | undefined;
let leaving: ReturnType<typeof setTimeout> | undefined;

export const currentOverlay = () => shown;

export const watchOverlay = readers.watch;

function show(change: Partial<Shown>) {
  shown = { ...shown, ...change };
  readers.tell();
}

const screenLeavesByItself = () => document.querySelector(`.${CLASS.ownGo}`) !== null;

/** True while a call runs that the person waits for. Nothing may reload the page then. */
export const isCallRunning = () => calls > 0;

export function showBusyOverlay(text: string, delay: number) {
  calls += 1;
  label = text;
  clearTimeout(leaving);
  if (shown.busy !== null) return show({ busy: label });
  if (calls > 1) return;
  showing = setTimeout(() => {
    if (shown.go || screenLeavesByItself()) return;
    shownAt = Date.now();
    show({ busy: label });
  }, delay);
}

export function endBusyOverlay() {
  calls = Math.max(0, calls - 1);
  if (calls > 0) return;
  clearTimeout(showing);
  if (shown.busy === null) return;
  leaving = setTimeout(() => show({ busy: null }), Math.max(0, shownAt + SHOWN_AT_LEAST - Date.now()));
}

export function showGoOverlay(
  title = 'Taking you to the secure page',
  subtitle = 'Please wait, do not close the app',
) {
  if (screenLeavesByItself()) return;
  clearTimeout(leaving);
  show({ busy: null, go: { title, subtitle: shown.go?.subtitle ?? subtitle } });
}

export function hideGoOverlay() {
  if (shown.go) show({ go: null });
}

/** Covers the app during a task that ends by leaving it; only a failure uncovers it again. */
export async function withGoOverlay<Result>(title: string, task: () => Promise<Result>): Promise<Result> {
  showGoOverlay(title);
  try {
    return await task();
  } catch (failure) {
    hideGoOverlay();
    throw failure;
  }
}
