import { useEffect, useRef } from 'react';
import { scrollBehavior } from '../frame/motion.ts';
import { ErrorBox, SuccessBox } from './MessageBox.tsx';

/** How an action went. It comes into view: its button may stand far away, and on phones the bottom bar hides the foot. */
export function Outcome({ err, ok = '' }: { err: string; ok?: string }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (err || ok) box.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }, [err, ok]);
  if (!err && !ok) return null;
  return (
    <div ref={box} className="scroll-mt-4 scroll-mb-28">
      <ErrorBox msg={err} />
      <SuccessBox msg={ok} />
    </div>
  );
}
