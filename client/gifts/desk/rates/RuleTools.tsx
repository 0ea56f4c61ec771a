/*
 * Offers three tools for a whole place: one rule for all plans, copying to other places, and
 * removing everything. Only one can be open at a time, because `open` holds a single name. The
 * first merely types into the editor and still needs Save, while copying and removing write to the
 * server once a dialog is confirmed.
 */
import { useState } from 'react';
import type { RatesState } from '../../../../contract/gift-desk.ts';
import type { Place } from '../../../../contract/gift-rules.ts';
import { Button } from '../../../kit/Button.tsx';
import { Chip } from '../../../kit/Chips.tsx';
import { ConfirmDialog } from '../../../kit/ConfirmDialog.tsx';
import { counted } from '../../../kit/format.ts';
import { useTicks } from '../../../office/useTicks.ts';
import { RuleFields } from './GiftPlanRuleRow.tsx';
import { copyTargets, placeName } from './places.ts';
import { NO_RULE, type RuleEditor } from './useRuleEditor.ts';

type Props = { state: RatesState; place: Place; editor: RuleEditor };

const PANEL = 'grid grid-cols-1 gap-3 rounded-field bg-sunk p-3 text-dense';

export function RuleTools(props: Props) {
  const { state, place, editor } = props;
  const [open, setOpen] = useState<'same' | 'copy' | 'clear'>();
  // Kept here and not in the panel, so the rule is still there when the panel is closed and opened
  // again.
  const [rule, setRule] = useState(NO_RULE);
  // Gives a button its toggle behaviour. With "copy" open, pressing "same" switches over, and
  // pressing "copy" closes it.
  const opens = (tool: typeof open) => ({
    'aria-expanded': open === tool,
    onClick: () => setOpen(open === tool ? undefined : tool),
  });
  // Overwrites what is typed for every plan, including boxes that were already edited. All plans
  // get the same rule object, which works because later edits replace the object instead of
  // changing it.
  const fill = () => {
    editor.type(state.plans, rule);
    setOpen(undefined);
  };
  return (
    <>
      <div className="flex flex-wrap gap-2">
        <Button kind="plain" size="small" {...opens('same')}>
          Same for all plans
        </Button>
        {place.scope !== 'all' && (
          <Button kind="plain" size="small" {...opens('copy')}>
            Copy to others
          </Button>
        )}
        <Button
          kind="danger"
          size="small"
          disabled={editor.busy || editor.here.length === 0}
          {...opens('clear')}
        >
          Remove all here
        </Button>
      </div>
      {open === 'same' && (
        <div className={PANEL}>
          <RuleFields rule={rule} onChange={setRule} />
          <Button kind="plain" disabled={!rule.val} onClick={fill}>
            Fill every plan
          </Button>
          <p className="text-soft">Fills the boxes below. Nothing is saved until you press Save.</p>
        </div>
      )}
      {open === 'copy' && <CopyPanel {...props} />}
      {open === 'clear' && (
        <ConfirmDialog
          title="Remove all here"
          action="Remove the rules"
          danger
          onConfirm={editor.clear}
          onClose={() => setOpen(undefined)}
        >
          Remove every rule of {placeName(state, place)}?
        </ConfirmDialog>
      )}
    </>
  );
}

/**
 * Copies within one scope: from a brand to brands, or from a category to categories. It is never
 * opened for all gift cards, whose button is hidden.
 */
function CopyPanel({ state, place, editor }: Props) {
  const { keys, set } = useTicks();
  const [asking, setAsking] = useState(false);
  // `here` holds saved rules only, so typed ones do not count as something to copy. Without any,
  // the targets can be ticked but the button stays disabled.
  const [name, none] = [placeName(state, place), editor.here.length === 0];
  // This return must stay below the hooks, since React needs them to run in the same order in
  // every render.
  if (state.rules.length === 0)
    return (
      <p className={PANEL}>
        No other place has rules yet. Save rules here first, then copy from the list below.
      </p>
    );
  const targets =
    place.scope === 'brand' ? counted(keys.size, 'brand') : counted(keys.size, 'category', 'categories');
  return (
    <div className={PANEL}>
      <p>
        Copy the rules of {name} {none && '(none saved yet) '}to:
      </p>
      <div className="flex flex-wrap gap-2">
        {copyTargets(state, place).map((target) => (
          <Chip
            key={target.key}
            selected={keys.has(target.key)}
            onClick={() => set([target.key], !keys.has(target.key))}
          >
            {target.name}
          </Chip>
        ))}
      </div>
      <Button kind="plain" disabled={editor.busy || none || keys.size === 0} onClick={() => setAsking(true)}>
        Copy to {keys.size} ticked
      </Button>
      {asking && (
        <ConfirmDialog
          title="Copy to others"
          action="Copy the rules"
          onConfirm={() => editor.copy([...keys].map(String))}
          onClose={() => setAsking(false)}
        >
          Copy the rules of {name} to {targets}? Rules already there for the same plans are replaced.
        </ConfirmDialog>
      )}
    </div>
  );
}
