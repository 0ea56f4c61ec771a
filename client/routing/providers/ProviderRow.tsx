/*
 * Shows one provider with its use, its switches and its buttons, and asks before a delete or a
 * risky switch-off. The row sends no request for these itself: it calls back to its parent, and
 * keeps just the open or closed state of its fold and two dialogs. Switching off a provider that
 * operators still point to goes through a dialog, because orders go on arriving here until the
 * operators are moved. The fold adds the panels that fit the provider's kind.
 */
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import type { DeskProvider } from '../../../contract/routing-desk.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import { cx } from '../../kit/cx.ts';
import { counted } from '../../kit/format.ts';
import { Switch } from '../../kit/Switch.tsx';
import { Usage } from '../Usage.tsx';
import { CallbackCard } from './CallbackCard.tsx';
import { MobikwikPanel } from './MobikwikPanel.tsx';
import { TezPanel } from './TezPanel.tsx';

interface Props {
  provider: DeskProvider;
  /** The orders of the busiest one. */
  most: number;
  /**
   * Shared by all rows of the desk: while one switch request runs, the switches of the others are
   * disabled too.
   */
  busy: boolean;
  /**
   * Returns nothing, as the parent runs the request and shows its error.
   */
  onToggle: (field: 'status' | 'balance_status') => void;
  /**
   * Returns its promise, unlike `onToggle`, because it is handed to the confirm dialog.
   */
  onStop: () => Promise<void>;
  onEdit: () => void;
  onCodes: () => void;
  onDelete: () => Promise<void>;
}

export function ProviderRow({ provider, most, busy, onToggle, onStop, onEdit, onCodes, onDelete }: Props) {
  const [open, setOpen] = useState(false);
  const [deleting, setDeleting] = useState(false);
  // Set by the Recharge switch when a provider in use is about to go off.
  const [stopping, setStopping] = useState(false);
  const { api_id, api_name, api_type, api_url, main_for, backup_for, orders_30d } = provider;
  // The status is text, so a plain truth test would take '0' for on.
  const on = provider.status === '1';
  // Being a backup is enough to count as used.
  const used = main_for + backup_for > 0;
  // The phrases for the switch-off dialog. With main_for 3 and backup_for 2 both stay and are
  // joined by "and"; with backup_for 0 its entry is false and is filtered out. The list would be
  // empty for an unused provider, but the dialog does not open for one.
  const stays = [
    main_for > 0 && `the main API of ${counted(main_for, 'operator')}`,
    backup_for > 0 && `the backup of ${counted(backup_for, 'operator')}`,
  ].filter(Boolean);
  // Used in the warning and in the dialog, both times under main_for > 0, since the address asks
  // for operators by their main API.
  const move = (
    <Link to={`/admin/operators?main=${api_id}`} className="reach font-medium underline">
      Move them
    </Link>
  );
  // Switching on needs no question, nor does switching off an unused provider. "Most used" also
  // asks for more than 0 orders: when nobody has any, `most` is 0 and each row would otherwise
  // match it. Providers that tie for the top all get the badge. For TezExchange the panel replaces
  // the callback card, as it shows the callback address among its own steps.
  return (
    <li className="grid gap-3 px-4 py-3.5">
      <div className="grid items-center gap-x-5 gap-y-3 @3xl:grid-cols-[minmax(0,1.5fr)_170px_auto_auto]">
        <div className="min-w-0">
          <p className="flex flex-wrap items-center gap-x-2 gap-y-1">
            <b className="font-semibold">{api_name}</b>
            <span className="text-faint text-sm">
              {api_type} · #{api_id}
            </span>
          </p>
          <p className="truncate text-soft text-sm">
            {api_url ? api_url.replace(/^https?:\/\//, '') : 'No URL yet. Open Edit to set it up.'}
          </p>
          <p className="mt-1.5 flex flex-wrap gap-1.5">
            {main_for > 0 && <Badge tone="brand">{main_for} main</Badge>}
            {backup_for > 0 && <Badge>{backup_for} backup</Badge>}
            {main_for + backup_for === 0 && <Badge>unused</Badge>}
            {orders_30d > 0 && orders_30d === most && <Badge tone="ok">Most used</Badge>}
          </p>
          {!on && used && (
            <p className="mt-1.5 text-sm text-wait">
              {main_for > 0 ? (
                <>Its operators still send their orders here. {move}</>
              ) : (
                'Its operators still send here what their main API refuses.'
              )}
            </p>
          )}
        </div>
        <Usage {...provider} most={most} />
        <div className="flex gap-5 text-dense @3xl:grid @3xl:gap-0">
          <Switch
            label="Recharge"
            checked={on}
            disabled={busy}
            onChange={() => (on && used ? setStopping(true) : onToggle('status'))}
          />
          <Switch
            label="Balance"
            checked={provider.balance_status === '1'}
            disabled={busy}
            onChange={() => onToggle('balance_status')}
          />
        </div>
        <div className="flex flex-wrap gap-2 @3xl:grid @3xl:grid-cols-2">
          <Button kind="plain" size="small" onClick={onEdit}>
            Edit
          </Button>
          <Button kind="plain" size="small" onClick={onCodes}>
            Codes
          </Button>
          <Button
            kind="quiet"
            size="small"
            aria-expanded={open}
            onClick={() => setOpen(!open)}
            className="@3xl:col-span-2"
          >
            Callback and more
            <ChevronDown aria-hidden className={cx('size-4 transition', open && 'rotate-180')} />
          </Button>
        </div>
      </div>
      {open && (
        <div className="grid animate-rise justify-items-start gap-2 *:max-w-full">
          {provider.mk && <MobikwikPanel />}
          {provider.tez ? <TezPanel provider={provider} /> : <CallbackCard provider={provider} />}
          <Button kind="danger" size="small" onClick={() => setDeleting(true)}>
            Delete this API
          </Button>
        </div>
      )}
      {stopping && (
        <ConfirmDialog
          title={`Switch off ${api_name}`}
          action="Switch off"
          onClose={() => setStopping(false)}
          onConfirm={onStop}
        >
          <p>This alone stops no order. It stays {stays.join(' and ')}, and goes on getting their orders.</p>
          {main_for > 0 && <p className="mt-2">Give them another main API to stop that. {move}</p>}
        </ConfirmDialog>
      )}
      {deleting && (
        <ConfirmDialog
          danger
          title="Delete this API"
          action="Delete"
          onClose={() => setDeleting(false)}
          onConfirm={onDelete}
        >
          Delete {api_name}? This cannot be undone.
        </ConfirmDialog>
      )}
    </li>
  );
}
