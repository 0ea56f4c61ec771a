import { useEffect, useState } from 'react';
import { ConfirmDialog } from '../kit/ConfirmDialog.tsx';

type Doubt = { words: string; answer: (sure: boolean) => void };

let show: (doubt: Doubt) => void;

/** Asks whoever moves money by hand whether he means it. */
export const isSure = (words: string) => new Promise<boolean>((answer) => show({ words, answer }));

/** Where the question appears, above the form that has asked. */
export function Doubts() {
  const [doubt, setDoubt] = useState<Doubt>();
  useEffect(() => {
    show = setDoubt;
  }, []);
  if (!doubt) return null;
  return (
    <ConfirmDialog
      title="This may be done already"
      action="Go on all the same"
      onConfirm={() => doubt.answer(true)}
      onClose={() => {
        doubt.answer(false);
        setDoubt(undefined);
      }}
    >
      <div className="wrap-anywhere grid gap-2.5 text-ink">
        {doubt.words.split('\n').map((line, at) => (
          <p key={at}>{line}</p>
        ))}
      </div>
    </ConfirmDialog>
  );
}
