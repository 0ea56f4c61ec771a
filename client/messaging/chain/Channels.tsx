/*
 * Renders the list of delivery channels for the office to reorder and switch on or off, plus a
 * warning for when none is left. It holds no state: the keys in `order`, `off` and `judge` come
 * from the form, while label, kind and note come from the loaded chain. A click or keystroke
 * builds a new array or object and hands it to `change`, and the parent's next render shows the
 * result. Nothing reaches the service from here.
 */
import { ArrowDown, ArrowUp } from 'lucide-react';
import type { Chain, SuccessRule } from '../../../contract/messages.ts';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { TextField } from '../../kit/TextField.tsx';
import type { Editing } from './form.ts';

/** The channels in the order in which a message is offered to them. */
export function Channels({ chain, form: { order, off, judge }, change }: Editing) {
  // `with` copies the array, so the form's own `order` stays as it was and both reads of it see
  // the old places. With ['a', 'b', 'c'], swap(1, 0) gives ['b', 'a', 'c']. The buttons are
  // disabled at both ends because `with` throws on an index past the end.
  const swap = (at: number, other: number) =>
    change({ order: order.with(at, order[other]!).with(other, order[at]!) });
  return (
    <ol aria-label="Channels" className="grid grid-cols-1 gap-2">
      {order.map((key, at) => {
        // The `!` holds because `formOf` takes `order` from these same items and `swap` only
        // exchanges places. A key without an item would throw here.
        const { label, kind, note, enabled } = chain.items.find((item) => item.key === key)!;
        const used = !off.includes(key);
        const rule = judge[key];
        return (
          <li
            key={key}
            className={`rounded-field border border-line px-3 py-2 ${enabled && used ? '' : 'bg-sunk text-soft'}`}
          >
            <div className="flex flex-wrap items-center gap-x-3">
              <span className="font-semibold text-faint tabular-nums">{at + 1}</span>
              <p className="wrap-anywhere min-w-0 flex-1 basis-48">
                <b className="font-semibold">{label}</b> · {kind === 'WHATSAPP' ? 'WhatsApp' : 'SMS'}
                <span className="block text-sm text-soft">{note}</span>
              </p>
              <div className="ml-auto flex items-center gap-1">
                <Checkbox
                  label="Use"
                  checked={used}
                  onChange={(on) => change({ off: on ? off.filter((one) => one !== key) : [...off, key] })}
                />
                <IconButton
                  icon={ArrowUp}
                  label="Move up"
                  disabled={at === 0}
                  onClick={() => swap(at, at - 1)}
                />
                <IconButton
                  icon={ArrowDown}
                  label="Move down"
                  disabled={at === order.length - 1}
                  onClick={() => swap(at, at + 1)}
                />
              </div>
            </div>
            {rule && <Rule rule={rule} onChange={(next) => change({ judge: { ...judge, [key]: next } })} />}
          </li>
        );
      })}
    </ol>
  );
}

/**
 * Keeps no copy of the rule: an edit of one half sends back the whole rule with the other half
 * unchanged. A rule whose field is left blank is dropped by `settingsOf` on saving.
 */
const Rule = ({ rule, onChange }: { rule: SuccessRule; onChange: (rule: SuccessRule) => void }) => (
  <div className="my-1 grid grid-cols-2 items-end gap-3">
    <TextField
      label="Counts as sent when the reply field"
      value={rule.key}
      onChange={(key) => onChange({ ...rule, key })}
    />
    <TextField label="is" value={rule.value} onChange={(value) => onChange({ ...rule, value })} />
  </div>
);

/** Somebody may switch off the last gateway because it is down. */
export function NoChannelLeft({ chain, form: { off } }: Editing) {
  // One that was off and is ticked now may work again.
  const isInUse = (one: Chain['items'][number]) => !off.includes(one.key) && (one.enabled || one.off);
  // A channel that loads as not enabled and not off stays out of the count even while ticked, but
  // one that loaded as off counts as soon as it is ticked.
  if (chain.items.some(isInUse)) return null;
  return (
    <WarningBox>
      No channel is on, so codes, passwords and PINs go by email, to whatever address an account has. Leave on
      what is only down for the moment.
    </WarningBox>
  );
}
