import { useEffect, useRef } from 'react';

const TYPING = 'input, select, textarea, [contenteditable], [role=dialog], [role=menu], [role=tablist]';

/** Whether a key belongs to what has the focus, and not to the page. */
export const isTaken = ({ defaultPrevented, target }: KeyboardEvent) =>
  defaultPrevented || (target as Element).closest(TYPING) !== null;

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowUp: -1 };

/** While a row's story is open, the arrows lead to the next one and Escape closes it. */
export function useRowKeys(keys: readonly string[], opened: string, open: (key: string) => void) {
  const newest = useRef({ keys, opened, open });
  newest.current = { keys, opened, open };
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      const now = newest.current;
      if (!now.opened || isTaken(event)) return;
      if (event.key === 'Escape') now.open('');
      const step = STEPS[event.key];
      const next = step && now.keys[now.keys.indexOf(now.opened) + step];
      if (!next) return;
      event.preventDefault();
      now.open(next);
    };
    document.addEventListener('keydown', press);
    return () => document.removeEventListener('keydown', press);
  }, []);
}
