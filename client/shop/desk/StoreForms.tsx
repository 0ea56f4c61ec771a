/*
 * Draws two forms for the terms of shops, one for a single store and one for many. Both keep the
 * typed texts in useFields, show them in a PinSheet and hand them to onSave together with the
 * t_pin it confirms. They differ in what empty means: for one store an empty share stands for the
 * default, for many it means no change.
 */
import { useState } from 'react';
import type { DeskStore } from '../../../contract/shop-desk.ts';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { StoreName } from './StoreName.tsx';
import { useFields } from './useFields.ts';

interface Props {
  /** The default share. */
  pct: number;
  /**
   * Gets the fields as texts, t_pin among them, and resolves to a message.
   */
  onSave: (fields: Record<string, string>) => Promise<string>;
  onClose: () => void;
}

const WHEN = 'A new share also holds for sales that are still waiting.';

export function EditStore({ store, pct, onSave, onClose }: Props & { store: DeskStore }) {
  // The form holds texts, so an unset share becomes '' and a set one loses its trailing zeros:
  // "60.00" shows as "60".
  const [fields, field] = useFields({
    user_pct: store.user_pct === null ? '' : String(Number(store.user_pct)),
    cb_text: store.cb_text,
    sort: String(store.sort),
  });
  return (
    <PinSheet
      title="Edit shop"
      question={`Save ${store.name}?`}
      effect={WHEN}
      action="Save"
      onClose={onClose}
      onConfirm={(t_pin) => onSave({ ...fields, t_pin })}
    >
      <StoreName store={store} note={store.domain} />
      <TextField
        label={`Customer's share of our commission (%). Empty = default (${pct}%)`}
        inputMode="decimal"
        {...field('user_pct')}
      />
      <TextField label="Text under the name (e.g. Up to 3% cashback)" maxLength={80} {...field('cb_text')} />
      <TextField label="Order (bigger = higher)" inputMode="numeric" {...field('sort')} />
    </PinSheet>
  );
}

export function ChangeMany({
  words,
  effect,
  pct,
  onSave,
  onClose,
}: Props & { words: string; effect: string | false }) {
  const [fields, field] = useFields({ user_pct: '', sort: '', cb_text: '' });
  // An empty text could mean clear it or leave it, so this tick decides and goes along as
  // set_text.
  const [setText, chooseText] = useState(false);
  // Ready once there is something to apply: the tick alone, or a share or order that is not blank.
  // A share of "60" will do, two spaces will not.
  return (
    <PinSheet
      title="Change many shops at once"
      question={`Change ${words}?`}
      effect={`${WHEN} ${effect || ''}`}
      action={`Apply to ${words}`}
      ready={setText || `${fields.user_pct}${fields.sort}`.trim() !== ''}
      onClose={onClose}
      onConfirm={(t_pin) => onSave({ ...fields, set_text: setText ? '1' : '0', t_pin })}
    >
      <TextField
        label={`Customer share % (empty = no change; default is ${pct}%)`}
        placeholder="e.g. 60"
        inputMode="decimal"
        {...field('user_pct')}
      />
      <TextField label="Show order (bigger = higher)" inputMode="numeric" {...field('sort')} />
      <div className="flex items-end gap-3">
        <TextField
          label="Text under the name"
          placeholder="Up to 3% cashback"
          maxLength={80}
          disabled={!setText}
          className="min-w-0 flex-1"
          {...field('cb_text')}
        />
        <Checkbox label="change" checked={setText} onChange={chooseText} />
      </div>
    </PinSheet>
  );
}
