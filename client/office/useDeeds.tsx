import { X } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../kit/IconButton.tsx';
import { ErrorBox, SuccessBox } from '../kit/MessageBox.tsx';
import { useAction } from '../kit/useAction.ts';
import { recountWaiting } from '../shell/useWaitingCounts.ts';
import { type Decision, DecisionSheet } from './DecisionSheet.tsx';

/** What the buttons of rows do. Its dialog and its outcome outlive the row, which often leaves the list by it. */
export function useDeeds(reload: () => unknown) {
  const { err, ok, busy, run } = useAction();
  const [decision, setDecision] = useState<Decision | null>(null);
  const forget = () => void run(() => '');

  /** Also after a refusal: it often means that somebody else was faster. */
  const andReload = async (deed: () => unknown) => {
    try {
      return await deed();
    } finally {
      recountWaiting();
      await reload();
    }
  };
  return {
    busy,
    /** Does it at once. A text that it gives is shown as its success. */
    act: (deed: () => unknown) => run(() => andReload(deed)),
    /** Asks first, in a dialog. */
    ask<Name extends string = never>(asked: Decision<Name>) {
      forget();
      setDecision(asked as Decision);
    },
    forget,
    outcome: (err || ok) && (
      <div className="relative [&>p]:pr-11">
        <ErrorBox msg={err} />
        <SuccessBox msg={ok} />
        <IconButton icon={X} label="Dismiss" onClick={forget} className="absolute top-0 right-0" />
      </div>
    ),
    dialog: decision && (
      <DecisionSheet
        {...decision}
        run={(typed) => andReload(() => decision.run(typed))}
        onClose={() => setDecision(null)}
      />
    ),
  };
}

export type Deeds = ReturnType<typeof useDeeds>;

/** Once on a page with plain rows. The outcome stays in sight: its button may stand far down a list. */
export const DeedsShown = ({ of }: { of: Pick<Deeds, 'outcome' | 'dialog'> }) => (
  <>
    {of.outcome && (
      <div className="sticky bottom-4 z-30 mx-auto w-full max-w-xl rounded-field shadow-lift">
        {of.outcome}
      </div>
    )}
    {of.dialog}
  </>
);
