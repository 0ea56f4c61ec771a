/*
 * Lets one change be put to several operators: switch them on or off, set or remove an API, or set
 * the commission type. A button or a Set beside a select first stores the change and its title in
 * `asked`, which opens the confirm dialog; nothing is sent before that. The dialog works out its
 * warnings from `asked` and the ticked operators, then hands `asked` to `onApply`. The request
 * itself, the clearing of ticks and the reload belong to the parent.
 */
import { type ReactNode, useState } from 'react';
import type { DeskOperator } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import type { Option } from '../../kit/SelectField.tsx';
import { SmallSelect } from '../SmallSelect.tsx';
import { AMOUNT_OPTIONS } from './OperatorRow.tsx';
import type { ApiOption } from './operatorList.ts';

/**
 * `value` is text whatever `op` is: '1' or '0' for `active`, an API id for `main_api` and
 * `backup_api`, a key of the commission types for `amount_type`. With `backup_api`, '0' means that
 * the backup is taken away.
 */
export type Bulk = { op: string; value: string };

interface Props {
  /**
   * The operators that the change will reach, not the whole list. The count and both warnings in
   * the dialog are drawn from them.
   */
  operators: readonly DeskOperator[];
  apis: readonly ApiOption[];
  onClear: () => void;
  /**
   * Called from the dialog with `asked`, so the object also carries `title`; only `op` and `value`
   * are meant for the server.
   */
  onApply: (change: Bulk) => Promise<void>;
}

/**
 * An `Option` may also be something other than an object with a value and label, and such entries
 * are passed over. Gives the label of the first match, or an empty string when nothing matches, as
 * for the placeholder value.
 */
const labelOf = (options: readonly Option[], value: string) =>
  options.flatMap((one) => (typeof one === 'object' && one.value === value ? [one.label] : []))[0] ?? '';

/** One API as main and backup is no backup. */
const losesBackup = ({ api_id, backup_api_id }: DeskOperator, { op, value }: Bulk) =>
  (op === 'main_api' && String(backup_api_id) === value) || (op === 'backup_api' && String(api_id) === value);

/** Changes for all ticked operators at once. */
export function BulkPanel({ operators, apis, onClear, onApply }: Props) {
  // Null while no dialog is open. The title is fixed at the click, together with the value it
  // describes, so the question and the change sent after it come from the same moment.
  const [asked, setAsked] = useState<(Bulk & { title: string }) | null>(null);
  // The three picks live only here. They are lost when the panel leaves the page, which happens as
  // soon as no shown operator is ticked.
  const [main, setMain] = useState('');
  const [backup, setBackup] = useState('');
  const [amount, setAmount] = useState('');
  const count = operators.length;
  // Undefined when no API has this id, as with the empty placeholder. A title built from that
  // cannot be asked, since Set is disabled while its value is empty.
  const apiName = (id: string) => apis.find(({ value }) => value === id)?.name;
  // The text '0' is truthy, unlike the placeholder's empty string, so Set stays enabled for a
  // removal. It needs its own title because no API name belongs to it.
  const backupTitle = backup === '0' ? 'Remove the backup API' : `Set backup API to ${apiName(backup)}`;
  const amountTitle = `Set commission type to ${labelOf(AMOUNT_OPTIONS, amount)}`;

  // The look-up is tied to the two API changes because other values can look like ids: switching
  // ON has the value '1', which would otherwise find the API with id 1 and could warn about it for
  // no reason.
  const given = asked?.op.endsWith('_api') ? apis.find(({ value }) => value === asked.value) : undefined;
  // Operators without a main API are counted under a name of their own, so the numbers in `served`
  // add up to `count`.
  const mains = operators.map(({ api_name }) => api_name ?? 'No API');
  // One entry for each different name, in the order of first appearance. Mains of A, B, A and null
  // give "A (2), B (1), No API (1)".
  const served = [...new Set(mains)].map((name) => `${name} (${mains.filter((one) => one === name).length})`);
  // Counts the operators whose other place already holds the chosen API. With main 3 and backup 5,
  // setting main to '5' counts the operator and setting it to '4' does not. A missing backup
  // becomes the text 'null', which matches no id.
  const lone = asked ? operators.filter((one) => losesBackup(one, asked)).length : 0;

  return (
    // At the foot of the window: a tick must not push the list away under the hand that ticks.
    <section
      aria-label="Change together"
      className="sticky bottom-3 z-bar order-last rounded-card bg-card shadow-lift ring-1 ring-line"
    >
      {/* Its ends fade, and the bar itself must not. What has a place of its own in it scrolls along. */}
      <div className="scroll-strip relative flex items-center gap-3 p-3 pl-4">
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
        <Choice
          onSet={() => setAsked({ op: 'backup_api', value: backup, title: backupTitle })}
          ready={backup}
        >
          <SmallSelect
            label="Backup API"
            bare="sr-only"
            value={backup}
            onChange={setBackup}
            options={[{ value: '', label: 'Backup API...' }, { value: '0', label: 'Remove backup' }, ...apis]}
          />
        </Choice>
        <Choice
          onSet={() => setAsked({ op: 'amount_type', value: amount, title: amountTitle })}
          ready={amount}
        >
          <SmallSelect
            label="Commission type"
            bare="sr-only"
            value={amount}
            onChange={setAmount}
            options={[{ value: '', label: 'Commission type...' }, ...AMOUNT_OPTIONS]}
          />
        </Choice>
      </div>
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
          {asked.op === 'main_api' && <p className="mt-2">Served today by {served.join(', ')}.</p>}
          {given?.off && (
            <p className="mt-2 font-medium text-wait">
              {given.name} is switched off. It would get their orders all the same.
            </p>
          )}
          {lone > 0 && (
            <p className="mt-2 font-medium text-wait">
              {lone} of them will then have one API as main and backup, and nothing to fall back on when it
              fails.
            </p>
          )}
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
 * `ready` is the picked value itself: an empty string disables Set, any other text, '0' included,
 * enables it. The select comes in as a child and keeps its state in the panel.
 */
const Choice = ({ children, onSet, ready }: { children: ReactNode; onSet: () => void; ready: string }) => (
  <div className="grid min-w-52 flex-1 grid-cols-[1fr_auto] items-end gap-1.5 @4xl:min-w-0">
    {children}
    <Button kind="plain" size="small" disabled={!ready} onClick={onSet}>
      Set
    </Button>
  </div>
);
