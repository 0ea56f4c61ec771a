/*
 * Loads the form of one application, shows it by section and lets the desk correct it and save
 * with a PIN. The changes state is also the mode: null means reading, and an object, even an empty
 * one, means editing. ReviewSheet owns it and passes it to Sections, which answers an edit with a
 * whole new object; the footer counts its keys to enable and label the Save button. A save sends
 * the changed fields alone, then refreshes both this form and the caller's list before going back
 * to reading.
 */
import { Lock, Pencil } from 'lucide-react';
import { useState } from 'react';
import { type DeskApplication, FIXED_FIELDS, type Review } from '../../../../contract/pan-offline.ts';
import { Button } from '../../../kit/Button.tsx';
import { Loaded } from '../../../kit/Loaded.tsx';
import { ErrorBox, SuccessBox, WarningBox } from '../../../kit/MessageBox.tsx';
import { PinField } from '../../../kit/PinField.tsx';
import { SelectField } from '../../../kit/SelectField.tsx';
import { Sheet } from '../../../kit/Sheet.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import { useAction } from '../../../kit/useAction.ts';
import { useLoad } from '../../../kit/useLoad.ts';
import { useUnsaved } from '../../../kit/useUnsaved.ts';
import { told } from '../../../shell/callAdmin.ts';
import { kindWords } from '../words.ts';
import { callAbout } from './calls.ts';
import { choicesFor, GUARDIAN, SECTIONS } from './reviewFields.ts';

/**
 * Field name to corrected value, holding just the fields that differ from what is stored.
 */
type Changes = Record<string, string>;

/** Every field of one application, to read and to correct. */
export function ReviewSheet({
  row,
  onSaved,
  onClose,
}: {
  row: DeskApplication;
  onSaved: () => unknown;
  onClose: () => void;
}) {
  const review = useLoad(() => callAbout<Review>('paam_form_get', row));
  // Null while he only reads.
  const [changes, setChanges] = useState<Changes | null>(null);
  const [pin, setPin] = useState('');
  const { err, ok, busy, run } = useAction();
  // Null counts as no changes, so reading, or editing without a real difference, leaves nothing
  // unsaved.
  const count = Object.keys(changes ?? {}).length;
  const mayClose = useUnsaved(count > 0);

  // If the call fails, nothing below it runs, so the corrections and the PIN stay in place for
  // another try. Editing ends after both reloads were awaited; ending it first would show the old
  // values for a moment.
  async function save() {
    const message = await told('paam_form_save', { id: row.id, changes, t_pin: pin });
    await Promise.all([review.reload(), onSaved()]);
    setChanges(null);
    setPin('');
    return message || 'Saved.';
  }

  // Starting a correction sets an empty object, which is truthy and so brings up the form with the
  // PIN. The button for it appears only once the review is loaded and says can_edit.
  const footer = changes ? (
    <form
      className="grid grid-cols-1 gap-2"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew, losing the
        // corrections.
        event.preventDefault();
        void run(save);
      }}
    >
      <ErrorBox msg={err} />
      <div className="flex items-end justify-end gap-2 *:first:w-44">
        <PinField value={pin} onChange={setPin} failure={err} />
        <Button
          type="submit"
          className="min-h-12 shrink-0"
          busy={busy}
          disabled={count === 0 || pin.length !== 4}
        >
          {count === 0 ? 'Save' : `Save ${count} ${count === 1 ? 'change' : 'changes'}`}
        </Button>
      </div>
    </form>
  ) : (
    review.data?.can_edit && (
      <div className="grid grid-cols-1 gap-2">
        <SuccessBox msg={ok} />
        <Button kind="plain" icon={Pencil} onClick={() => setChanges({})}>
          Correct fields
        </Button>
      </div>
    )
  );

  // Closing does nothing while a save runs. That is checked before mayClose, so unsaved changes
  // are not asked about in the middle of saving.
  return (
    <Sheet
      broad
      title={row.name}
      note={`${kindWords(row.kind)} · order ${row.order_id} · agent ${row.username}`}
      footer={footer}
      onClose={() => !busy && mayClose() && onClose()}
    >
      <div className="grid grid-cols-1 gap-5">
        {changes && (
          <WarningBox>
            Change only what is wrong. Aadhaar and existing PAN cannot be changed. After saving, press Process
            to send it to PAAM.
          </WarningBox>
        )}
        <Loaded of={review}>
          {(loaded) => <Sections review={loaded} changes={changes} onChange={setChanges} />}
        </Loaded>
      </div>
    </Sheet>
  );
}

function Sections({
  review,
  changes,
  onChange,
}: {
  review: Review;
  changes: Changes | null;
  onChange: (changes: Changes) => void;
}) {
  const { form, states } = review;

  function field(name: string, label: string) {
    const stored = form[name] ?? '';
    // Covers both state and ra_state: the stored code is looked up in states. An unknown code is
    // shown as it is, and an empty value as a dash.
    const inWords = (name.endsWith('state') && states[stored]) || stored || '—';
    // Fixed fields stay plain text even while editing, then with a lock beside the label.
    if (!changes || FIXED_FIELDS.includes(name))
      return (
        <p className="wrap-anywhere font-medium">
          <span className="flex items-center gap-1 font-normal text-sm text-soft">
            {label} {changes && <Lock aria-label="cannot be changed" className="size-3.5" />}
          </span>
          {inWords}
        </p>
      );
    // The other changes without this field, ready for when its value returns to the stored one.
    const { [name]: changed, ...others } = changes;
    const control = {
      label,
      value: changed ?? stored,
      hint: changed !== undefined && (
        <b className="font-semibold text-wait">Changed; was {stored ? inWords : 'empty'}</b>
      ),
      // Typing the stored value back removes the entry instead of keeping an equal one. With "12"
      // stored, typing "123" counts as one change; going back to "12" makes it zero and disables
      // Save.
      onChange: (value: string) => onChange(value === stored ? others : { ...others, [name]: value }),
    };
    const options = choicesFor(name, review);
    return options.length > 0 ? (
      <SelectField {...control} options={options} />
    ) : (
      <TextField {...control} autoComplete="off" />
    );
  }

  return Object.entries(SECTIONS).map(([title, labels]) => {
    // Reading leaves out empty fields. Editing shows whatever the form has a key for, even when
    // empty, so that a missing value can be filled in.
    const shown = Object.entries(labels).filter(([name]) => (changes ? name in form : form[name]));
    // While reading, the guardian section depends on the guardian's last name alone; its other
    // fields do not bring it up. While editing, it follows the same rule as the other sections.
    if (shown.length === 0 || (title === GUARDIAN && !changes && !form.ra_last_name)) return null;
    return (
      <section key={title}>
        <h3 className="mb-2 border-line border-b pb-1 font-semibold">{title}</h3>
        <div className={`grid gap-3 wide:grid-cols-3 ${changes ? 'grid-cols-1' : 'grid-cols-2'}`}>
          {shown.map(([name, label]) => (
            <div key={name}>{field(name, label)}</div>
          ))}
        </div>
      </section>
    );
  });
}
