/*
 * Edits the list of users who may see and buy one brand's gift cards, or all gift cards. The
 * loaded list decides the body: an empty list means open to everybody, and a filled one shows the
 * users with their remove buttons. Adding, removing and clearing all go through `change`, which
 * saves, then reloads both this list and the opener's data. Clearing opens a confirm dialog first,
 * while adding and removing are sent at once.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../../../kit/Button.tsx';
import { ConfirmDialog } from '../../../kit/ConfirmDialog.tsx';
import { counted } from '../../../kit/format.ts';
import { IconButton } from '../../../kit/IconButton.tsx';
import { Loaded } from '../../../kit/Loaded.tsx';
import { Outcome } from '../../../kit/Outcome.tsx';
import { Sheet } from '../../../kit/Sheet.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import { useAction } from '../../../kit/useAction.ts';
import { told } from '../../../shell/callAdmin.ts';
import { useDesk } from '../calls.ts';

/** The scope is a brand's id, or "*" for all gift cards. */
export type Access = { scope: string; title: string };

export function GiftAccessSheet({
  scope,
  title,
  onChanged,
  onClose,
}: Access & { onChanged: () => unknown; onClose: () => void }) {
  // The scope goes out as `brand_id`, so "*" is sent in the place of a brand's id when the list
  // covers all gift cards.
  const people = useDesk<Array<{ username: string; name: string }>>('hubble_access_get', { brand_id: scope });
  const [typed, setTyped] = useState('');
  const [opening, setOpening] = useState(false);
  // One action state serves adding, removing and clearing, so the single `Outcome` below the list
  // reports for all three.
  const { err, ok, busy, run } = useAction();
  // `what` is 'add', 'del' or 'clear'. Only 'clear' leaves the username at '', because it is about
  // the whole list.
  const change = (what: string, username = '') =>
    run(async () => {
      await told('hubble_access_set', { brand_id: scope, what, username });
      // Only an add empties the field, so removing somebody keeps an id that is half typed. If the
      // call above rejects, this is not reached and the id stays for another try.
      if (what === 'add') setTyped('');
      // Both reloads end before 'Saved.' is returned, so the message does not come ahead of the
      // new list.
      await Promise.all([people.reload(), onChanged()]);
      return 'Saved.';
    });
  return (
    <Sheet title={title} onClose={onClose}>
      <div className="grid grid-cols-1 gap-3">
        <form
          className="flex items-end gap-2"
          onSubmit={(event) => {
            // Without this the browser would submit the form itself and load the page anew,
            // closing the sheet.
            event.preventDefault();
            // `typed` holds no whitespace, because the field strips it on each change: "KAV 3007"
            // becomes "KAV3007". Its letter case is sent as typed, since `autoCapitalize` is only
            // a hint to on-screen keyboards.
            change('add', typed);
          }}
        >
          <TextField
            label="User id"
            placeholder="User id, e.g. KAV3007"
            autoCapitalize="characters"
            autoComplete="off"
            value={typed}
            onChange={(text) => setTyped(text.replace(/\s/g, ''))}
            className="min-w-0 flex-1"
          />
          <Button type="submit" size="large" busy={busy} disabled={!typed}>
            Add
          </Button>
        </form>
        <Loaded of={people}>
          {(list) =>
            list.length === 0 ? (
              <p className="text-soft">
                Open to everybody now. Add a user id to allow only the people you list.
              </p>
            ) : (
              <>
                <p className="text-soft">Only these {counted(list.length, 'user')} can see and buy it.</p>
                <ul className="divide-y divide-line">
                  {list.map(({ username, name }) => (
                    <li key={username} className="flex items-center gap-2">
                      <b className="font-semibold">{username}</b>
                      <small className="min-w-0 flex-1 truncate text-sm text-soft">{name}</small>
                      <IconButton
                        icon={X}
                        label={`Remove ${username}`}
                        onClick={() => change('del', username)}
                      />
                    </li>
                  ))}
                </ul>
                <Button kind="plain" onClick={() => setOpening(true)}>
                  Open to everybody
                </Button>
              </>
            )
          }
        </Loaded>
        <Outcome err={err} ok={ok} />
      </div>
      {opening && (
        <ConfirmDialog
          title={title}
          action="Open to everybody"
          onConfirm={() => change('clear')}
          onClose={() => setOpening(false)}
        >
          Open it to everybody again?
        </ConfirmDialog>
      )}
    </Sheet>
  );
}
