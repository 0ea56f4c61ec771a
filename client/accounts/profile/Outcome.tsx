import { useEffect, useRef } from 'react';
import { scrollBehavior } from '../../frame/motion.ts';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';

/** How an action went. It comes into view: on a phone it would stay unseen behind the bottom bar. */
export function Outcome({ err, ok }: { err: string; ok: string }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (err || ok) box.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }, [err, ok]);
  if (!err && !ok) return null;
  return (
    <div ref={box} className="scroll-mb-28">
      <ErrorBox msg={err} />
      <SuccessBox msg={ok} />
    </div>
  );
}
