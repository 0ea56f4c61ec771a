import { cx } from './cx.ts';

let corner: HTMLElement | undefined;

/** Says briefly that something was done. What the person must not miss stands on the screen itself. */
export function toast(text: string, tone: 'plain' | 'bad' = 'plain') {
  if (!corner) {
    corner = document.createElement('div');
    corner.role = 'status';
    corner.className =
      'pointer-events-none fixed inset-x-4 bottom-[calc(90px+env(safe-area-inset-bottom))] z-toast grid justify-items-center gap-2';
    document.body.append(corner);
  }
  const pill = document.createElement('p');
  pill.className = cx(
    'max-w-md animate-rise rounded-full px-5 py-3 text-center font-medium text-dense shadow-lift',
    tone === 'bad' ? 'bg-bad text-card' : 'bg-ink text-card',
  );
  pill.textContent = text;
  corner.replaceChildren(pill);
  setTimeout(() => pill.remove(), Math.max(2600, text.length * 70));
}
