/*
 * Draws the form that ends a long page: the number of changes, a PIN field and the save button.
 * The PIN, the error and the busy flag live in the caller's usePinSave result, so the bar keeps no
 * state of its own. Submitting only calls onSave; the caller sends the changes and keeps the count
 * right.
 */
import { Button } from '../../kit/Button.tsx';
import { cx } from '../../kit/cx.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import type { usePinSave } from '../../office/usePinSave.ts';

interface Props {
  of: ReturnType<typeof usePinSave>;
  count: number;
  pinLabel: string;
  action: string;
  onSave: () => void;
}

/** The foot of a long page. It comes along once there is something to save. */
export function ChangesBar({ of, count, pinLabel, action, onSave }: Props) {
  useUnsaved(count > 0);
  const ready = count > 0 && of.hasPin;
  return (
    <form
      aria-label={action}
      className={cx(
        'grid grid-cols-1 gap-2 rounded-card bg-card p-3 wide:px-4',
        count > 0 ? 'sticky bottom-3 z-bar shadow-lift ring-1 ring-line' : 'shadow-card',
      )}
      onSubmit={(event) => {
        event.preventDefault();
        // The same condition as on the button, so onSave never runs without a change and a PIN,
        // however the submit came about.
        if (ready) onSave();
      }}
    >
      <ErrorBox msg={of.err} />
      <div className="flex flex-wrap items-end gap-x-3 gap-y-1">
        <p aria-live="polite" className="w-full font-semibold wide:w-auto wide:flex-1 wide:self-center">
          {count > 0 ? `${count} changed` : 'No change yet'}
        </p>
        <div className="min-w-0 flex-1 wide:w-72 wide:flex-none">
          <PinField label={pinLabel} placeholder="PIN" {...of.field} />
        </div>
        <Button type="submit" className="min-h-12" busy={of.busy} disabled={!ready}>
          {action}
        </Button>
      </div>
    </form>
  );
}
