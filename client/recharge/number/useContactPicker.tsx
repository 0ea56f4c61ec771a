/*
 * Joins the contact picker to a number field that somebody else owns. The hook remembers the last
 * picked contact, writes to the field through setNumber, and returns two pieces for the caller to
 * place: the button, and the name, choice or error below. What stands below depends on the contact
 * and on the current number together.
 */
import { BookUser } from 'lucide-react';
import { useState } from 'react';
import { Chip } from '../../kit/Chips.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { useAction } from '../../kit/useAction.ts';
import { contactPickerSupported, type PickedContact, pickContact } from './contacts.ts';

/** A button for the inside of a mobile number field, and what stands below the field after its use. */
export function useContactPicker(number: string, setNumber: (number: string) => void) {
  const [contact, setContact] = useState<PickedContact>();
  const { run, busy, err } = useAction();

  const pick = () =>
    run(async () => {
      try {
        const picked = await pickContact();
        // A closed picker changes nothing: the number and an earlier contact stay as they were.
        if (!picked) return;
        setContact(picked);
        // With several numbers the field is emptied, so that an earlier number cannot pass for
        // this contact's before one is chosen.
        setNumber(picked.numbers.length === 1 ? picked.numbers[0]! : '');
      } catch (failure) {
        // Takes away the earlier contact, whose name would otherwise stand beside the error. The
        // failure is thrown on so that useAction gets to see it.
        setContact(undefined);
        throw failure;
      }
    });

  const button = contactPickerSupported() && (
    <IconButton
      icon={BookUser}
      label="Select from contacts"
      disabled={busy}
      onClick={pick}
      className="text-brand"
    />
  );
  // The contact is hidden, not forgotten, once the field holds something else. Clearing the field
  // brings the choice back, as does typing one of the contact's numbers in full.
  const shown = contact && (number === '' || contact.numbers.includes(number)) ? contact : undefined;
  const below = (shown || err) && (
    <>
      {shown && <Numbers of={shown} number={number} onChoose={setNumber} />}
      {err && (
        <p role="alert" className="text-bad text-dense">
          {err}
        </p>
      )}
    </>
  );
  return { button, below };
}

interface Props {
  of: PickedContact;
  number: string;
  onChoose: (number: string) => void;
}

function Numbers({ of: { name, numbers }, number, onChoose }: Props) {
  // A single number is already in the field, so the name alone confirms whose it is. With the
  // field cleared, nothing is left to confirm.
  if (numbers.length === 1) return number && name ? <p className="font-medium text-dense">{name}</p> : null;
  return (
    <fieldset>
      <legend className="mb-1.5 text-dense text-soft">
        {name || 'This contact'} has {numbers.length} numbers. Choose one:
      </legend>
      <div className="flex flex-wrap gap-2">
        {numbers.map((one) => (
          <Chip key={one} selected={one === number} onClick={() => onChoose(one)}>
            {one}
          </Chip>
        ))}
      </div>
    </fieldset>
  );
}
