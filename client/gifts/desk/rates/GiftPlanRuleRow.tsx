/*
 * Draws the box of one plan: what it earns on the sample order, a gauge against the pool, and the
 * fields for its rule. It keeps no state: the figures come ready in `row`, and each edit goes back
 * through `editor.type`, which makes the editor work out all rows again. `RuleFields` also serves
 * the tool that fills every plan at once.
 */
import type { RatesState } from '../../../../contract/gift-desk.ts';
import { GC_TYPES, type GiftRule, type RuleType } from '../../../../contract/gift-rules.ts';
import { cx } from '../../../kit/cx.ts';
import { formatMoney } from '../../../kit/format.ts';
import { SelectField } from '../../../kit/SelectField.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import { typedDecimal } from '../../../kit/typed-decimal.ts';
import { Gauge } from '../Gauge.tsx';
import { placeName, ruleText } from './places.ts';
import type { RuleEditor } from './useRuleEditor.ts';

const giftRuleTypes = Object.entries(GC_TYPES).map(([value, { label }]) => ({ value, label }));

/**
 * Takes paise and prints rupees. A negative earning is turned positive for the text, so -250 reads
 * as paying 2.5 rupees extra.
 */
export const earningText = (paise: number) =>
  paise < 0 ? `pays ${formatMoney(-paise / 100)} extra` : `earns ${formatMoney(paise / 100)}`;

/**
 * A controlled pair of fields: each change hands over a new rule object, so a rule shared by
 * several plans is not altered in place. Changing the type keeps the typed value. The placeholder
 * shows the inherited value, if there is one, without storing it.
 */
export function RuleFields({
  rule,
  inherited,
  onChange,
}: {
  rule: GiftRule;
  inherited?: GiftRule;
  onChange: (rule: GiftRule) => void;
}) {
  const { unit } = GC_TYPES[rule.rtype];
  return (
    <div className="grid grid-cols-1 gap-2 wide:grid-cols-[1fr_6.25rem]">
      <SelectField
        label="Rule"
        options={giftRuleTypes}
        value={rule.rtype}
        onChange={(rtype) => onChange({ ...rule, rtype: rtype as RuleType })}
        className="min-w-0"
      />
      <TextField
        label={`Value ${unit}`}
        inputMode="decimal"
        autoComplete="off"
        maxLength={8}
        placeholder={inherited ? String(Number(inherited.val)) : `value ${unit}`}
        value={rule.val}
        onChange={(val) => onChange({ ...rule, val: typedDecimal(val) })}
      />
    </div>
  );
}

export function GiftPlanRuleRow({
  state,
  editor,
  row,
}: {
  state: RatesState;
  editor: RuleEditor;
  row: RuleEditor['rows'][number];
}) {
  const { plan, entry, inherited, changed, earning } = row;
  // An earning equal to the pool still passes; only more than the pool is marked.
  const tooHigh = earning > editor.pool;
  // Taken over all rows, so the gauges of different plans can be compared. With a pool of 5000 and
  // earnings of 2000 and 6000 it is 6000. The floor of 100 paise keeps it above zero when nothing
  // is earned.
  const scale = Math.max(editor.pool, 100, ...editor.rows.map((one) => one.earning));
  return (
    <fieldset
      aria-label={plan}
      className={cx(
        'grid min-w-0 grid-cols-1 content-start gap-2.5 rounded-field border p-3',
        changed ? 'tint-chosen border-brand' : 'border-line',
      )}
    >
      <p className="flex flex-wrap justify-between gap-x-3">
        <b className="font-semibold">{plan}</b>
        <span className={cx('figures text-dense', tooHigh ? 'font-semibold text-bad' : 'text-soft')}>
          {earning === 0 ? 'earns nothing' : earningText(earning)}
          {tooHigh && ' · too high'}
        </span>
      </p>
      <Gauge
        hint="Share of Hubble's discount"
        value={earning}
        mark={editor.pool}
        scale={scale}
        alarming={tooHigh}
      />
      <RuleFields rule={entry} inherited={inherited} onChange={(rule) => editor.type([plan], rule)} />
      {entry.val === '' && (
        <p className="text-sm text-soft">
          {inherited
            ? `Using ${ruleText(inherited)} from ${placeName(state, inherited)}`
            : 'No rule: earns nothing'}
        </p>
      )}
    </fieldset>
  );
}
