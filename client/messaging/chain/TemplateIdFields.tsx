/*
 * Edits the template ids for each type of message, one group of fields per entry in `ids`, with a
 * picker for the types that have none yet. Values stay as typed text here; `settingsOf` splits and
 * trims them on saving. Picking a type adds a blank entry through `set`, which moves that type
 * from the picker to the groups above.
 */
import { digits_of } from '../../../contract/digits.ts';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { type Editing, NO_IDS, type TemplateIds } from './form.ts';

/**
 * The order here is the order on screen. In the three-column layout `sid` takes one column and the
 * wide `params` two, which fills the first row, and the other three fill the second. `digits` both
 * asks for a numeric keyboard and strips other characters from what is typed.
 */
const FIELDS: readonly { name: keyof TemplateIds; label: string; digits?: true; wide?: true }[] = [
  { name: 'sid', label: 'SMS SID', digits: true },
  { name: 'params', label: 'SMS values (name=KEY, ...)', wide: true },
  { name: 'wid', label: 'WhatsApp wid', digits: true },
  { name: 'body', label: 'WhatsApp {{1}}, {{2}} (KEYs)' },
  { name: 'button', label: 'Copy-code button (KEY)' },
];

/** Which text registered at PNS Chat carries each type of message. */
export function TemplateIdFields({ chain, form: { ids }, change }: Editing) {
  // Replaces one type's entry and keeps the others. It copies instead of writing into the entry,
  // which matters because new entries all start as the shared `NO_IDS` object.
  const set = (type: string, typed: TemplateIds) => change({ ids: { ...ids, [type]: typed } });
  // A type counts as taken as soon as it has an entry, even a blank one. If neither id is filled
  // in, that entry is not saved and the type is offered again after the reload.
  const others = chain.templates.filter((type) => !Object.hasOwn(ids, type));
  return (
    <div className="grid grid-cols-1 gap-3">
      <div>
        <h3 className="font-semibold">Template ids per message</h3>
        <p className="text-dense text-soft">
          {'SMS needs the SID of the PNS template and which value fills each {#name#}, for example otp=OTP. '}
          {'WhatsApp needs the template id (wid), the values for {{1}}, {{2}} in order, and the value for '}
          the copy-code button. A message without an entry goes to PNS SMS as plain approved text, and PNS
          WhatsApp skips it.
        </p>
      </div>
      {Object.entries(ids).map(([type, typed]) => (
        <fieldset key={type} className="min-w-0 rounded-field border border-line px-3 pt-1 pb-3">
          <legend className="px-1 font-semibold text-dense">{type}</legend>
          <div className="grid grid-cols-1 items-end gap-3 @lg:grid-cols-3">
            {FIELDS.map(({ name, label, digits, wide }) => (
              <TextField
                key={name}
                label={label}
                className={wide && '@lg:col-span-2'}
                inputMode={digits && 'numeric'}
                value={typed[name]}
                onChange={(text) => set(type, { ...typed, [name]: digits ? digits_of(text) : text })}
              />
            ))}
          </div>
        </fieldset>
      ))}
      {others.length > 0 && (
        <SelectField
          label="Another message type"
          placeholder="+ Add ids for another message type..."
          options={others}
          value=""
          onChange={(type) => set(type, NO_IDS)}
        />
      )}
    </div>
  );
}
