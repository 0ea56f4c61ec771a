/*
 * Puts together the editing of one place: tools, a sample order, a box for each plan, the save
 * button and the sharing preview. One `useRuleEditor` is created here and handed to all of them,
 * so a typed rule or sample figure shows at once in every part. Saving goes through the same
 * editor, whose refusal of losing rules comes back as `warning`.
 */
import { digits_of } from '../../../../contract/digits.ts';
import type { RatesState } from '../../../../contract/gift-desk.ts';
import type { Place } from '../../../../contract/gift-rules.ts';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { formatMoney } from '../../../kit/format.ts';
import { WarningBox } from '../../../kit/MessageBox.tsx';
import { Outcome } from '../../../kit/Outcome.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import { typedDecimal } from '../../../kit/typed-decimal.ts';
import { GiftPlanRuleRow } from './GiftPlanRuleRow.tsx';
import { placeName } from './places.ts';
import { RuleTools } from './RuleTools.tsx';
import { Sharing } from './Sharing.tsx';
import { useRuleEditor } from './useRuleEditor.ts';

/** A warning may come from a button far above it. */
const intoView = (box: HTMLElement | null) => void box?.scrollIntoView({ block: 'center' });

/**
 * What is typed, and the sample discount, begin at mount and are not reset when `place` changes.
 * To start clean for another place, the caller has to mount this anew, for example with a `key`.
 */
export function PlaceRules({
  state,
  place,
  reload,
}: {
  state: RatesState;
  place: Place;
  /**
   * The editor waits for this after a successful write and reads the saved rules from the new
   * `state`.
   */
  reload: () => Promise<unknown>;
}) {
  const editor = useRuleEditor(state, place, reload);
  // While `warning` is set, "Save anyway" repeats the refused write with force. The box gets
  // `intoView` as its ref, which stands outside the component: React calls it when the box
  // appears, whereas a function made in each render would scroll the page again on every
  // keystroke.
  const { sample, setSample, warning } = editor;
  return (
    <>
      <Card
        title={`2. Rules for ${placeName(state, place)}`}
        note="Empty = use the level above (brand → category → all gift cards). A plan with no rule anywhere earns nothing."
      >
        <div className="grid grid-cols-1 gap-3">
          <RuleTools state={state} place={place} editor={editor} />
          <div className="grid grid-cols-2 items-end gap-2 wide:grid-cols-4">
            <TextField
              label="Order amount ₹"
              inputMode="numeric"
              maxLength={7}
              value={sample.amount}
              onChange={(typed) => setSample({ ...sample, amount: digits_of(typed) })}
            />
            <TextField
              label="Hubble discount %"
              inputMode="decimal"
              maxLength={5}
              value={sample.discount}
              onChange={(typed) => setSample({ ...sample, discount: typedDecimal(typed) })}
            />
            <p className="col-span-2 text-soft wide:p-3">
              Hubble gives <b className="figures font-semibold text-ink">{formatMoney(editor.pool / 100)}</b>
            </p>
          </div>
          <div className="grid grid-cols-1 gap-2 wide:grid-cols-2">
            {editor.rows.map((row) => (
              <GiftPlanRuleRow key={row.plan} state={state} editor={editor} row={row} />
            ))}
          </div>
          <Outcome err={editor.err} ok={editor.ok} />
          {warning && (
            <div ref={intoView} role="alert" className="grid grid-cols-1 justify-items-start gap-2">
              <WarningBox>{warning.message}</WarningBox>
              <Button kind="danger" onClick={warning.repeat}>
                Save anyway
              </Button>
            </div>
          )}
          <Button
            busy={editor.busy}
            disabled={!editor.rows.some(({ changed }) => changed)}
            onClick={editor.save}
            className="wide:min-w-40 wide:justify-self-start"
          >
            Save
          </Button>
        </div>
      </Card>
      <Sharing editor={editor} />
    </>
  );
}
