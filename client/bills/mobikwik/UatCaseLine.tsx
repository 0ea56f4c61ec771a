/*
 * Draws one UAT case with its Run button, its latest result and its editable sample values. It
 * holds no state: the parent passes in samples, edits and results, and gets back either a full set
 * of edited values or undefined for "same as the samples".
 */
import type { UatCase } from '../../../contract/biller-desk.ts';
import { StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Fold } from '../../kit/Fold.tsx';
import { dateText } from '../../kit/format.ts';
import { TextField } from '../../kit/TextField.tsx';

/**
 * Labels only; which inputs appear, and in what order, follows the keys of the case's values. A
 * name missing here is shown as it is, so a new field from the server still gets an input.
 */
const LABELS: Record<string, string> = {
  memberId: 'Member ID (e-mail)',
  amt: 'Amount',
  cn: 'Connection no.',
  op: 'Operator ID',
  cir: 'Circle ID',
  planCode: 'Plan code',
  agentId: 'Agent ID (blank = none)',
  txId: 'Transaction ID (blank = payment of case 9/10/11)',
};

export type Values = Record<string, string>;
export type Ran = { ok: boolean; words: string };

interface Props {
  of: UatCase;
  samples: Values | undefined;
  /** All its fields, once one differs from the samples. */
  edited: Values | undefined;
  onEdit: (values: Values | undefined) => void;
  /**
   * The result of a run made since the page was opened. It takes precedence over the stored
   * `last_run` text, and the status pill appears only when it is present.
   */
  ran: Ran | undefined;
  /**
   * Marks this very case as the one being run. Its button is then kept out of `disabled` so that
   * it shows as busy, while the buttons of the other cases are greyed out.
   */
  running: boolean;
  disabled: boolean;
  onRun: () => void;
}

export function UatCaseLine({ of, samples, edited, onEdit, ran, running, disabled, onRun }: Props) {
  const values = edited ?? samples ?? {};
  function edit(name: string, text: string) {
    const next = { ...values, [name]: text };
    // Compares the text exactly and drops the edit once nothing differs. With samples op "1" and
    // amt "10", typing amt "20" reports both fields; typing "10" again reports undefined, and the
    // title returns to "Kit sample". "10.0" would still count as edited.
    onEdit(Object.keys(next).some((key) => next[key] !== samples?.[key]) ? next : undefined);
  }
  return (
    <li className="py-2.5">
      <div className="flex items-center gap-2">
        <p className="min-w-0 flex-1 font-medium">
          {of.point}. {of.title}
        </p>
        {ran && <StatusPill s={ran.ok ? 'Success' : 'Failed'} />}
        <Button
          kind="plain"
          size="small"
          aria-label={`Run case ${of.point}`}
          busy={running}
          disabled={disabled && !running}
          onClick={onRun}
        >
          Run
        </Button>
      </div>
      <p className="wrap-anywhere text-sm text-soft">
        {ran?.words ?? (of.last_run ? `Last run ${dateText(of.last_run)}: ${of.response}` : 'Not run yet')}
      </p>
      {samples && (
        <Fold
          title={
            <span className="font-normal text-soft">
              {edited ? 'Edited values' : 'Kit sample (edit to change)'}
            </span>
          }
        >
          <div className="grid grid-cols-1 gap-2 wide:grid-cols-2">
            {Object.entries(values).map(([name, value]) => (
              <TextField
                key={name}
                label={LABELS[name] ?? name}
                autoComplete="off"
                value={value}
                onChange={(text) => edit(name, text)}
              />
            ))}
          </div>
          {edited && (
            <Button
              kind="quiet"
              size="small"
              onClick={() => onEdit(undefined)}
              className="justify-self-start"
            >
              Back to the kit sample
            </Button>
          )}
        </Fold>
      )}
    </li>
  );
}
