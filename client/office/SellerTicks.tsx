/*
 * Draws a checkbox for each entry of `SELLER_TYPES` and reports each tick as a new array, so the
 * `types` passed in are not altered.
 */
import { SELLER_TYPES } from '../../contract/account.ts';
import { Checkbox } from '../kit/Checkbox.tsx';

interface Props {
  types: string[];
  onChange: (types: string[]) => void;
}

/** To whom a service is open. */
export const SellerTicks = ({ types, onChange }: Props) =>
  Object.entries(SELLER_TYPES).map(([type, label]) => (
    <Checkbox
      key={type}
      label={label}
      checked={types.includes(type)}
      onChange={(open) => onChange(open ? [...types, type] : types.filter((one) => one !== type))}
    />
  ));
