/*
 * Loads one biller and lets the administrator change the columns kept beside its sheet data.
 * `BillerEditor` fetches by id and shows the sheet's facts, and `Form` starts only once the detail
 * is there, copying it into text fields. Saving sends all those fields in one call, then waits for
 * the parent's refresh before the sheet closes. Turning a biller on asks for a PIN; other changes
 * do not.
 */
import { useId, useState } from 'react';
import type { BillerDetail, BillerInput } from '../../../contract/biller-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { dotted } from '../../kit/dotted.ts';
import { Fold } from '../../kit/Fold.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { SheetActions } from '../../kit/SheetActions.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * The blank choice is a state of its own, "not set", whereas `CHARGES` has an explicit 'none' for
 * no extra charge.
 */
const COMMISSIONS = [
  { value: '', label: 'not set' },
  { value: 'percent', label: 'Commission %' },
  { value: 'flat', label: 'Commission ₹ per bill' },
];

const CHARGES = [
  { value: 'none', label: 'nothing' },
  { value: 'percent', label: '% of the bill' },
  { value: 'flat', label: '₹ per bill' },
];

/**
 * Describes one customer input in a short line. A missing `fk` is shown as "cn", the fallback key;
 * the other parts appear only when they are filled. With `pk` "ad1" and nothing else set, the
 * parts are "fetch key cn" and "pay key ad1".
 */
const inputWords = ({ fk, pk, fx, list, rx }: BillerInput) =>
  dotted(
    `fetch key ${fk || 'cn'}`,
    pk && `pay key ${pk}`,
    fx && `fixed value "${fx}"`,
    list && `pick from list "${list}"`,
    rx,
  );

/**
 * Prepares a stored decimal for a text field. "50.00" becomes "50", while null, "0.00" and text
 * that is not a number become blank, which the amount fields explain as "use the sheet".
 */
const figure = (stored: string | null) => (Number(stored) > 0 ? String(Number(stored)) : '');

type Ends = { onClose: () => void; onSaved: () => unknown };

function Form({ biller, onClose, onSaved }: Ends & { biller: BillerDetail }) {
  const { label, link_operator, note, comm_type, cust_type, params } = biller;
  // Read from `biller` on the first render only. Later edits live here, so a reload of the same
  // biller would not overwrite what has been typed.
  const [values, setValues] = useState({
    ...{ label, link_operator, note, comm_type, cust_type },
    min_amt: figure(biller.min_amt),
    max_amt: figure(biller.max_amt),
    comm_rate: biller.comm_rate === null ? '' : String(Number(biller.comm_rate)),
    cust_rate: figure(biller.cust_rate),
  });
  // Compared with 1 to get a real boolean for the checkbox; `save` turns it back into '1' or '0'.
  const [on, setOn] = useState(biller.active === 1);
  // Starts unticked even when the biller needs no review, so `clear_review` is '1' only if the
  // administrator ticks it in this sheet.
  const [reviewed, setReviewed] = useState(false);
  const [pin, setPin] = useState('');
  const { err, busy, run } = useAction();
  // Ties the operator field to its `datalist`. A generated id stays unique on the page, where a
  // fixed one could clash with another element.
  const operators = useId();
  // Gives a field its value and change handler by name, to be spread into the inputs below. The
  // name is limited to the keys of `values`, so a misspelt field fails type checking.
  const field = (name: keyof typeof values) => ({
    value: values[name],
    onChange: (text: string) => setValues({ ...values, [name]: text }),
  });

  async function save() {
    // A boolean goes through Number to become "1" or "0"; String alone would send "true" or
    // "false".
    const switches = { active: String(Number(on)), clear_review: String(Number(reviewed)) };
    await callAdmin('mkb_update', { id: biller.id, ...values, ...switches, t_pin: pin, _quiet: true });
    // Waits for the parent's refresh so that the list is current when the sheet disappears. If the
    // update or this refresh fails, the lines below are skipped and the sheet stays open with the
    // typed values and the error.
    await onSaved();
    toast('Saved.');
    onClose();
  }
  // True only for the change from off to on. A biller that is already on can be edited, and one
  // being switched off can be saved, without a PIN. While this is true, Save stays disabled until
  // the PIN has at least four characters.
  const needsPin = on && !biller.active;
  return (
    <form
      className="grid grid-cols-1 gap-3"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page before `save`
        // could finish.
        event.preventDefault();
        run(save);
      }}
    >
      {biller.needs_review === 1 && (
        <WarningBox>
          The input fields of this biller changed in the last sheet. Check them below, then tick "Reviewed".
        </WarningBox>
      )}
      <Fold open title={`Customer's input fields (${params.length})`}>
        {params.map((input, at) => (
          <p key={at} className="wrap-anywhere text-soft">
            <b className="font-medium text-ink">{input.n}</b>
            {input.opt ? ' (optional)' : ''} · {inputWords(input)}
          </p>
        ))}
      </Fold>
      <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
        <TextField label="Name shown to customers (blank = sheet name)" maxLength={160} {...field('label')} />
        <TextField
          label="Link to our operator"
          placeholder="operator id"
          list={operators}
          {...field('link_operator')}
        />
        <TextField label="Min amount (blank = sheet)" inputMode="decimal" {...field('min_amt')} />
        <TextField label="Max amount (blank = sheet)" inputMode="decimal" {...field('max_amt')} />
        <SelectField label="MobiKwik gives us" options={COMMISSIONS} {...field('comm_type')} />
        <TextField label="Rate (ex GST)" inputMode="decimal" {...field('comm_rate')} />
        <SelectField label="Customer pays extra" options={CHARGES} {...field('cust_type')} />
        <TextField label="Extra rate" inputMode="decimal" {...field('cust_rate')} />
        <TextField label="Note (admin only)" maxLength={255} className="wide:col-span-2" {...field('note')} />
        <Checkbox label="Reviewed (input fields checked)" checked={reviewed} onChange={setReviewed} />
        <Checkbox label="Switched ON for customers" checked={on} onChange={setOn} />
      </div>
      <datalist id={operators}>
        {biller.suggest.map(({ operator_id, operator_name, operator_type }) => (
          <option key={operator_id} value={operator_id} label={`${operator_name} (${operator_type})`} />
        ))}
      </datalist>
      {needsPin && <PinField label="PIN to switch ON" value={pin} onChange={setPin} failure={err} />}
      <ErrorBox msg={err} />
      <SheetActions busy={busy} onClose={onClose} leave="Close">
        <Button type="submit" busy={busy} disabled={needsPin && pin.length < 4}>
          Save
        </Button>
      </SheetActions>
    </form>
  );
}

/**
 * One line of facts from the sheet, shown under the title. Empty facts appear as "-", so the
 * reader can tell a blank column from one that was left out.
 */
const sheetWords = ({ op_id, category, fetch_req, exactness, pay_modes }: BillerDetail) =>
  `OpId ${op_id} · ${category || '-'} · bill fetch: ${fetch_req || '-'} · amount: ${exactness || '-'} · modes: ${pay_modes || '-'}`;

/** The administrator's own columns of one biller, under what its sheet says. */
export function BillerEditor({ id, ...ends }: Ends & { id: number }) {
  // Loads again when `id` changes. Until the data arrives the title is the plain word "Biller" and
  // the note is absent, because both read `biller.data` outside `Loaded`.
  const biller = useLoad(() => callAdmin<BillerDetail>('mkb_get', { id, _quiet: true }), [id]);
  return (
    <Sheet
      broad
      title={biller.data?.name ?? 'Biller'}
      note={biller.data && sheetWords(biller.data)}
      onClose={ends.onClose}
    >
      <Loaded of={biller}>{(found) => <Form biller={found} {...ends} />}</Loaded>
    </Sheet>
  );
}
