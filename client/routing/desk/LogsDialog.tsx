/*
 * Shows the request and response texts of one order in a wide sheet, each in a read-only box. The
 * logs are loaded by the parent and passed in, so opening the dialog starts no request of its own.
 */
import { Loaded } from '../../kit/Loaded.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import type { Logs } from './orders.ts';

interface Props {
  orderId: string;
  logs: Logs;
  onClose: () => void;
}

/** Word for word what was said to the providers and what they said. */
export const LogsDialog = ({ orderId, logs, onClose }: Props) => (
  <Sheet broad onClose={onClose} title={`Provider log - ${orderId}`}>
    <Loaded of={logs}>
      {(told) => (
        <div className="grid gap-4">
          <Log label="Request" text={told?.request} />
          <Log label="Response" text={told?.response} />
        </div>
      )}
    </Loaded>
  </Sheet>
);

/**
 * A missing text and an empty one both read '(empty)', so a blank box can't be mistaken for one
 * still loading.
 */
const Log = ({ label, text }: { label: string; text: string | undefined }) => (
  <label className="grid gap-1.5 font-medium text-dense text-soft">
    {label}
    <textarea
      readOnly
      rows={9}
      value={text || '(empty)'}
      className="w-full resize-y rounded-field border border-edge bg-sunk p-3 font-mono font-normal text-ink text-sm"
    />
  </label>
);
