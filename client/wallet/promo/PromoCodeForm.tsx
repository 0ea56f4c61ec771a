/*
 * The form for creating or editing a promo code. The whole draft is one object, shared with the
 * field sections through `Editing`, and the summary in plain words is rebuilt from it at each
 * change. Saving needs a PIN besides a usable draft, and goes through `run`, which supplies the
 * busy state and the error. An `id` of 0 marks a new code, which also gets the templates and the
 * note about starting OFF.
 */
import { useState } from 'react';
import { paying_steps } from '../../../contract/promo.ts';
import type { PromoOptions } from '../../../contract/promo-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { Editing, Quick } from './fields.tsx';
import { PROMO_DEFAULTS, PROMO_TEMPLATES, type PromoForm } from './form.ts';
import { Sections } from './sections.tsx';
import { promoSummaryLines } from './words.ts';

interface Props {
  start: PromoForm;
  options: PromoOptions;
  /** Its failure is shown beside the button. */
  onSave: (form: PromoForm, pin: string) => Promise<unknown>;
  onClose: () => void;
}

export function PromoCodeForm({ start, options, onSave, onClose }: Props) {
  // Reads `start` on the first render only, so showing another code needs a fresh mount. A
  // template replaces the draft with the defaults plus its own fields, so nothing lingers from an
  // earlier template, but keeps the code typed so far.
  const [form, setForm] = useState(start);
  const [pin, setPin] = useState('');
  const { err, busy, run } = useAction();
  // Compares the objects, not their contents: after any edit the draft is a new object and counts
  // as unsaved, even if the old text is typed back. The parent must therefore pass the same
  // `start` object on later renders.
  useUnsaved(form !== start);
  // Builds on the draft of this render. Two calls in one event would lose the first one's fields,
  // so fields that change together belong in one call.
  const set = (changes: Partial<PromoForm>) => setForm({ ...form, ...changes });
  // A code has a benefit if its value is above 0 or at least one of its slabs pays something.
  const gives = Number(form.value) > 0 || paying_steps(form.slabs).length > 0;
  // Four characters of PIN, a code, a benefit and at least one service are all required before
  // Save is enabled.
  const ready = pin.length === 4 && form.code !== '' && gives && form.services.length > 0;
  return (
    <Card title={form.id ? `Edit ${start.code}` : 'New promo code'}>
      <Editing value={{ form, set }}>
        <div className="grid grid-cols-1 items-start gap-x-6 gap-y-3 side:grid-cols-[minmax(0,1fr)_17rem]">
          {!form.id && (
            <Quick
              label="Start from a ready-made one:"
              of={PROMO_TEMPLATES.map(([name, hint, fields]) => [
                name,
                { ...PROMO_DEFAULTS, ...fields, code: form.code },
                hint,
              ])}
            />
          )}
          <Sections options={options} />
          <form
            className="grid grid-cols-1 gap-3 side:sticky side:top-20"
            onSubmit={(event) => {
              // Without this the browser would submit the form itself and reload the page. The
              // check of `ready` repeats the button's condition, so an incomplete draft is not
              // sent by another kind of submit.
              event.preventDefault();
              if (ready) void run(() => onSave(form, pin));
            }}
          >
            <div className="rounded-field bg-sunk p-3 text-dense">
              <h3 className="mb-1 font-semibold">In plain words</h3>
              <ul aria-label="In plain words" className="grid list-disc gap-1 pl-4">
                {promoSummaryLines(form, options).map((line) => (
                  <li key={line}>{line}</li>
                ))}
              </ul>
            </div>
            {form.services.includes('addmoney') && !(Number(form.budget) > 0) && (
              <WarningBox>
                Added money can leave the wallet again at once, for a credit card's bill, and each SIM card
                can be a new customer. Give this code a total budget.
              </WarningBox>
            )}
            <PinField label="Your 4-digit PIN" value={pin} onChange={setPin} failure={err} />
            <ErrorBox msg={err} />
            <div className="flex gap-2 *:flex-1">
              <Button kind="plain" onClick={onClose}>
                Cancel
              </Button>
              <Button type="submit" busy={busy} disabled={!ready}>
                Save
              </Button>
            </div>
            {!form.id && (
              <p className="text-faint text-sm">
                A new code starts OFF. You switch it on after checking it in the Test tab.
              </p>
            )}
          </form>
        </div>
      </Editing>
    </Card>
  );
}
