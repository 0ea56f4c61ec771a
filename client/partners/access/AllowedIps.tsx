/*
 * Lists the servers from which calls are accepted and adds new ones, for the partner's own page
 * and for the office alike. The caller brings the rows, the words and the deeds; this component
 * keeps only the typed text and the state of the running deed. It never changes the list itself,
 * so a new row appears when the caller passes new ips.
 */
import { type ReactNode, useState } from 'react';
import type { AllowedIp } from '../../../contract/partners.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';

interface Props {
  ips: AllowedIp[];
  empty: string;
  action: string;
  /** A text that it gives is shown as its success. */
  add: (ip: string) => Promise<unknown>;
  /** The control that takes one off the list. What it hands to `run` has its failure shown. */
  remover: (row: AllowedIp, run: (deed: () => unknown) => void) => ReactNode;
}

/** The servers from which a partner may call. */
export function AllowedIps({ ips, empty, action, add, remover }: Props) {
  const [ip, setIp] = useState('');
  // One state serves both adding and whatever the remover gives to `run`, so their messages share
  // the two boxes and a running removal locks the field as well.
  const { err, ok, busy, run } = useAction();
  return (
    <div className="grid grid-cols-1 gap-3">
      <form
        className="flex items-end gap-2"
        onSubmit={(event) => {
          event.preventDefault();
          // The field is emptied only after add has resolved, so a refused address stays there to
          // be corrected. Spaces around it are cut off; its form and duplicates are left to add.
          run(async () => {
            const told = await add(ip.trim());
            setIp('');
            return told;
          });
        }}
      >
        <TextField
          label="IP address"
          placeholder="203.0.113.10"
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          readOnly={busy}
          value={ip}
          onChange={setIp}
          className="min-w-0 flex-1"
        />
        <Button kind="plain" type="submit" busy={busy} disabled={!ip.trim()} className="min-h-12 shrink-0">
          {action}
        </Button>
      </form>
      <ErrorBox msg={err} />
      <SuccessBox msg={ok} />
      {ips.length === 0 ? (
        <p className="text-dense text-soft">{empty}</p>
      ) : (
        <ul aria-label="Allowed IP addresses" className="divide-y divide-line">
          {ips.map((row) => (
            <li key={row.id} className="flex min-h-12 items-center justify-between gap-3">
              <code className="selectable wrap-anywhere min-w-0 text-dense">{row.ip}</code>
              {remover(row, run)}
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
