import { useEffect, useRef, useState } from 'react';
import { revealsOnScroll } from './useReveal.ts';

const DURATION = 1_100;

/** A figure such as "20+" or "24/7" that counts up when it is first seen. */
export function CountUpStat({ text }: { text: string }) {
  const [, digits, rest] = /^(\d+)([\s\S]*)$/.exec(text) ?? [];
  const goal = Number(digits ?? 0);
  const [shown, setShown] = useState(() => (revealsOnScroll() ? 0 : goal));
  const figure = useRef<HTMLSpanElement>(null);

  useEffect(() => {
    if (!revealsOnScroll()) return setShown(goal);
    let frame = 0;
    function count(start: number) {
      const part = Math.min(1, (performance.now() - start) / DURATION);
      setShown(Math.round(goal * (1 - (1 - part) ** 3)));
      if (part < 1) frame = requestAnimationFrame(() => count(start));
    }
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
        observer.disconnect();
        count(performance.now());
      },
      { threshold: 0.4 },
    );
    if (figure.current) observer.observe(figure.current);
    return () => {
      observer.disconnect();
      cancelAnimationFrame(frame);
    };
  }, [goal]);

  return (
    <span ref={figure} className="tabular-nums">
      {digits === undefined ? text : `${shown.toLocaleString('en-IN')}${rest}`}
    </span>
  );
}
