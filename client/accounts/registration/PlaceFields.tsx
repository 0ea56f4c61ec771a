/*
 * Shows how far the PIN code lookup has come and lets the person complete the place. The single
 * lookup value carries the state: null, "loading", "none", or an object with the findings. The
 * early returns deal with the first three, so the last part can read state, block and areas.
 * District and block are kept in place, which the flow owns.
 */
import { CircleCheck } from 'lucide-react';
import { SelectField } from '../../kit/SelectField.tsx';
import { Spinner } from '../../kit/Spinner.tsx';
import { TextField } from '../../kit/TextField.tsx';
import type { Registration } from './useRegistration.ts';

interface Props {
  place: Registration['place'];
  chooseAddress: (address: string) => void;
}

/** What the PIN code has told about the place. */
export function PlaceFields({ place, chooseAddress }: Props) {
  const { lookup, district, block } = place;
  if (lookup === null) return null;
  if (lookup === 'loading') {
    return (
      <p role="status" className="flex items-center gap-2 text-dense text-soft">
        <Spinner dark className="size-4" />
        Checking PIN code…
      </p>
    );
  }
  // Shared by both outcomes: after a failed lookup the fields are there to be filled in, after a
  // successful one to be corrected.
  const named = (
    <div className="grid grid-cols-2 gap-3">
      <TextField label="District" maxLength={60} value={district} onChange={place.setDistrict} />
      <TextField label="Block / Taluka" maxLength={60} value={block} onChange={place.setBlock} />
    </div>
  );
  if (lookup === 'none') {
    return (
      <div className="grid gap-4">
        <p role="status" className="text-dense text-wait">
          We could not find this PIN code. Check it, or choose your state yourself.
        </p>
        {named}
      </div>
    );
  }
  // The area list keeps an empty value, so it acts as a picker and not as a stored field. Picking
  // "Andheri" while the district reads "Mumbai" hands over "Andheri, Mumbai", using the district
  // as edited by then; an empty choice is ignored.
  return (
    <div className="grid animate-rise gap-4">
      <p role="status" className="flex gap-2 text-dense">
        <CircleCheck aria-hidden className="size-5 shrink-0 text-ok" />
        <span>
          <span className="block font-semibold">{lookup.state}</span>
          <span className="block text-soft">
            {lookup.block ? 'State, district and block' : 'State and district'} filled in for you
          </span>
        </span>
      </p>
      {named}
      <SelectField
        label="Choose your area"
        placeholder="Pick area"
        options={lookup.areas}
        value=""
        onChange={(area) => area && chooseAddress(`${area}, ${district}`)}
      />
    </div>
  );
}
