/*
 * Draws one operator with its tick box, switch, three selects and usage. It keeps no state: the
 * controls show what `operator` holds, and each change leaves through `onChange` as an action name
 * with its fields. The parent does the call and brings the new values back.
 */
import { AMOUNT_TYPES, type DeskOperator } from '../../../contract/routing-desk.ts';
import { Checkbox } from '../../kit/Checkbox.tsx';
import type { Option } from '../../kit/SelectField.tsx';
import { Switch } from '../../kit/Switch.tsx';
import { SmallSelect } from '../SmallSelect.tsx';
import { Usage } from '../Usage.tsx';
import { isOn, typeLabel } from './operatorList.ts';

/**
 * The keys of `AMOUNT_TYPES` become the values sent to the server. The bulk panel offers the same
 * list, so both places take the same types.
 */
export const AMOUNT_OPTIONS = Object.entries(AMOUNT_TYPES).map(([value, label]) => ({ value, label }));

/** A line where there is room for it, else a card. */
export const ROW =
  'grid gap-x-3 gap-y-2 px-4 py-3 @4xl:grid-cols-[24px_minmax(0,1fr)_64px_repeat(3,minmax(0,1.05fr))_176px] @4xl:items-center @4xl:py-1.5';

/**
 * Field values are text, ids and on/off flags included. Nothing is returned, so the row cannot
 * wait for the result.
 */
export type ChangeOperator = (operator: DeskOperator, action: string, fields: Record<string, string>) => void;

interface Props {
  operator: DeskOperator;
  /**
   * Values must be ids as text, since the selects below compare them with `String(api_id)`.
   */
  apis: readonly Option[];
  /** The busiest operator's orders: the whole length of the bars. */
  most: number;
  ticked: boolean;
  /**
   * Locks the switch and the selects but not the tick box, so ticking goes on while a change is
   * under way.
   */
  disabled: boolean;
  onTick: (ticked: boolean) => void;
  onChange: ChangeOperator;
}

export function OperatorRow(props: Props) {
  const { operator, apis, most, ticked, disabled, onTick, onChange } = props;
  const { operator_name, operator_id, api_id, backup_api_id, amount_type } = operator;
  // Also decides what the switch sends: the opposite of the present state, so '0' for an operator
  // that is on.
  const on = isOn(operator);
  const choice = { disabled, bare: '@4xl:sr-only' };
  return (
    <li className={`${ROW} grid-cols-[auto_1fr_auto] items-center ${ticked ? 'bg-brand-tint/50' : ''}`}>
      <Checkbox
        checked={ticked}
        onChange={onTick}
        label={<span className="sr-only">Select {operator_name}</span>}
      />
      <div className="min-w-0">
        <p className="wrap-anywhere font-semibold text-dense">{operator_name}</p>
        <p className="text-faint text-sm">
          {typeLabel(operator.operator_type)} code {operator_id}
        </p>
      </div>
      <Switch
        checked={on}
        disabled={disabled}
        label={<span className="sr-only">{operator_name} is on</span>}
        onChange={() => onChange(operator, 'operator_toggle', { active: on ? '0' : '1' })}
      />
      <div className="col-span-3 grid grid-cols-2 gap-2 @4xl:contents">
        <SmallSelect
          {...choice}
          label="Main API"
          warn={!api_id}
          value={String(api_id ?? '')}
          options={[{ value: '', label: '- none -' }, ...apis]}
          onChange={(api) => onChange(operator, 'operator_switch', { api_id: api })}
        />
        <SmallSelect
          {...choice}
          label="Backup API"
          // One API as main and backup is no backup.
          warn={backup_api_id !== null && backup_api_id === api_id}
          value={String(backup_api_id ?? '')}
          options={[{ value: '', label: '- none -' }, ...apis]}
          onChange={(api) => onChange(operator, 'operator_switch', { api_id: api, backup: '1' })}
        />
        <SmallSelect
          {...choice}
          label="Commission type"
          warn={!AMOUNT_TYPES[amount_type]}
          value={AMOUNT_TYPES[amount_type] ? amount_type : ''}
          options={[{ value: '', label: '- not set -' }, ...AMOUNT_OPTIONS]}
          onChange={(type) => onChange(operator, 'operator_amount_type', { amount_type: type })}
        />
        <Usage {...operator} most={most} />
      </div>
    </li>
  );
}
