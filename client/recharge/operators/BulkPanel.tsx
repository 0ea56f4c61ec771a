/*
 * Offers one change for a group of ticked operators: switching on or off, main API, backup API or
 * commission type. The three selects keep draft values here, and pressing a button sends nothing
 * yet: it puts the change and its question into `asked`, which opens the dialog. Confirming there
 * calls `onApply`; closing sets `asked` back to null and leaves the drafts as they were.
 */
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import type { Option } from '../../kit/SelectField.tsx';
import { SmallSelect } from '../SmallSelect.tsx';
import { AMOUNT_OPTIONS } from './OperatorRow.tsx';

/**
 * The value is text for each `op`: '1' or '0' for `active`, an API id for `main_api`, an API id or
 * '0' (remove it) for `backup_api`, and a value from AMOUNT_OPTIONS for `amount_type`.
 */
export type Bulk = { op: string; value: string };

interface Props {
  count: number;
  /**
   * The selects show `label`, while the question in the dialog uses `name`.
   */
  apis: readonly { value: string; label: string; name: string }[];
  onClear: () => void;
  onApply: (change: Bulk) => Promise<void>;
}

/**
 * An option need not be an object; flatMap drops those that are not, and no match gives an empty
 * text instead of undefined.
 */
const labelOf = (options: readonly Option[], value: string) =>
  options.flatMap((one) => (typeof one === 'object' && one.value === value ? [one.label] : []))[0] ?? '';

/** Changes for all ticked operators at once. */
export function BulkPanel({ count, apis, onClear, onApply }: Props) {
  // The title is fixed at the click together with `op` and `value`, so the question asked and the
  // change applied belong together.
  const [asked, setAsked] = useState<(Bulk & { title: string }) | null>(null);
  const [main, setMain] = useState('');
  const [backup, setBackup] = useState('');
  const [amount, setAmount] = useState('');
  const apiName = (id: string) => apis.find(({ value }) => value === id)?.name;
  // The remove choice '0' is added in this panel and does not come from `apis`, so it gets its own
  // wording instead of a name lookup.
  const backupTitle = backup === '0' ? 'Remove the backup API' : `Set backup API to ${apiName(backup)}`;
  const amountTitle = `Set commission type to ${labelOf(AMOUNT_OPTIONS, amount)}`;

  return (
    <section
      aria-label="Change together"
      className="grid animate-rise gap-3 rounded-card bg-card p-4 shadow-lift ring-1 ring-line @4xl:sticky @4xl:top-2 @4xl:z-bar @4xl:flex @4xl:items-end"
    >
      <p className="flex items-center gap-1 whitespace-nowrap font-semibold">
        {count} selected
        <Button kind="quiet" size="small" onClick={onClear}>
          Clear
        </Button>
      </p>
      <div className="flex gap-2">
        <Button
          kind="plain"
          size="small"
          onClick={() => setAsked({ op: 'active', value: '1', title: 'Switch ON' })}
        >
          ON
        </Button>
        <Button
          kind="plain"
          size="small"
          onClick={() => setAsked({ op: 'active', value: '0', title: 'Switch OFF' })}
        >
          OFF
        </Button>
      </div>
      <Choice
        onSet={() => setAsked({ op: 'main_api', value: main, title: `Set main API to ${apiName(main)}` })}
        ready={main}
      >
        <SmallSelect
          label="Main API"
          bare="sr-only"
          value={main}
          onChange={setMain}
          options={[{ value: '', label: 'Main API...' }, ...apis]}
        />
      </Choice>
      <Choice onSet={() => setAsked({ op: 'backup_api', value: backup, title: backupTitle })} ready={backup}>
        <SmallSelect
          label="Backup API"
          bare="sr-only"
          value={backup}
          onChange={setBackup}
          options={[{ value: '', label: 'Backup API...' }, { value: '0', label: 'Remove backup' }, ...apis]}
        />
      </Choice>
      <Choice onSet={() => setAsked({ op: 'amount_type', value: amount, title: amountTitle })} ready={amount}>
        <SmallSelect
          label="Commission type"
          bare="sr-only"
          value={amount}
          onChange={setAmount}
          options={[{ value: '', label: 'Commission type...' }, ...AMOUNT_OPTIONS]}
        />
      </Choice>
      {asked && (
        <ConfirmDialog
          title="Confirm"
          action="Yes, apply"
          onClose={() => setAsked(null)}
          onConfirm={() => onApply(asked)}
        >
          <p className="font-semibold text-ink text-lg">
            {asked.title} for {count} operator{count > 1 && 's'}?
          </p>
          <p className="mt-2">
            This changes live orders at once. Operators that the API does not list, or that have no code
            there, are skipped and shown to you.
          </p>
        </ConfirmDialog>
      )}
    </section>
  );
}

/**
 * The draft value itself serves as `ready`: an empty text disables Set, while '0' is a non-empty
 * text and counts as chosen, so a backup can be removed.
 */
const Choice = ({ children, onSet, ready }: { children: ReactNode; onSet: () => void; ready: string }) => (
  <div className="grid min-w-0 flex-1 grid-cols-[1fr_auto] items-end gap-1.5">
    {children}
    <Button kind="plain" size="small" disabled={!ready} onClick={onSet}>
      Set
    </Button>
  </div>
);
