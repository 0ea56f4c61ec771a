/*
 * Shows one white-label site as a card, with its owner, wallet and users, and the actions on it.
 * Switching it on or off and sending a logo run at once through deeds.act, while deletion first
 * goes through deeds.ask. Editing is left to the parent by onEdit. The card keeps no copy of the
 * site, so what it shows changes only with the site prop.
 */
import { useRef } from 'react';
import type { WhiteLabel } from '../../../contract/sites.ts';
import { uploadApi } from '../../frame/api.ts';
import { StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { counted, formatMoney } from '../../kit/format.ts';
import { personName } from '../../kit/people.ts';
import { Switch } from '../../kit/Switch.tsx';
import type { Deeds } from '../../office/useDeeds.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { nameOf } from './columns.ts';

type Props = { site: WhiteLabel; deeds: Deeds; onEdit: () => void };

/** The front server takes every site on the same port. */
const addressOf = (domain: string) =>
  `${location.protocol}//${domain}${location.port && `:${location.port}`}/`;

export function SiteCard({ site, deeds, onEdit }: Props) {
  const { site_id, weburl, owner_name, username, mobile_no, email_id, balance, users, plan_name } = site;
  // Only the exact status "active" counts as active; any other value shows the switch as off.
  const [name, active] = [nameOf(site), site.site_status === 'active'];
  const chooser = useRef<HTMLInputElement>(null);

  // Sends the status alone, so the request carries no other column of the site. The switch itself
  // follows site.site_status and not the click.
  const turn = (on: boolean) =>
    deeds.act(async () => {
      await callAdmin('wl_save', { site_id, values: { status: on ? 'active' : 'inactive' }, _quiet: true });
      return `${name} is ${on ? 'active' : 'inactive'}.`;
    });
  // A file needs a multipart form, hence uploadApi in place of callAdmin. The site_id goes in as
  // text beside it.
  const sendLogo = (file: File) =>
    deeds.act(async () => {
      const form = new FormData();
      form.set('site_id', String(site_id));
      form.set('weblogo', file);
      await uploadApi('admin', 'wl_logo', form);
      return 'Logo updated.';
    });
  // The click only opens the question. The deletion is sent when run is called with the
  // transaction PIN typed there.
  const remove = () =>
    deeds.ask({
      title: 'Delete white label',
      question: `Delete ${name}? Only possible when it has no users and no money.`,
      effect: 'Its branding and prices are gone for good. The owner’s account stays, blocked.',
      action: 'Delete',
      danger: true,
      async run({ t_pin }) {
        await callAdmin('wl_delete', { site_id, t_pin, _quiet: true });
        return 'Deleted.';
      },
    });

  // "as const" keeps the literal types that the props of Button need. Delete names its kind after
  // the spread, so "danger" wins over "plain".
  const small = { size: 'small', kind: 'plain', disabled: deeds.busy } as const;
  return (
    <Card
      className="wrap-anywhere"
      title={name}
      aria-label={name}
      note={
        <a
          href={addressOf(weburl)}
          target="_blank"
          rel="noreferrer"
          className="reach text-brand hover:underline"
        >
          {weburl}
        </a>
      }
      action={
        <div className="shrink-0">
          <Switch label={active ? 'Active' : 'Inactive'} checked={active} onChange={turn} />
        </div>
      }
    >
      <div className="grid gap-1 text-dense">
        <p>{username ? `${personName(owner_name)} · @${username} · ${mobile_no}` : 'No owner'}</p>
        <p className="text-soft">{email_id}</p>
        <p className="text-soft">
          Wallet <b className="font-semibold text-ink">{formatMoney(balance)}</b> · {counted(users, 'user')} ·
          plan {plan_name || '-'} · <StatusPill s={site.user_status ?? '-'} />
        </p>
      </div>
      <div className="mt-4 flex gap-2">
        <Button {...small} onClick={onEdit}>
          Edit branding
        </Button>
        <Button {...small} onClick={() => chooser.current?.click()}>
          Logo
        </Button>
        <Button {...small} kind="danger" className="ml-auto" onClick={remove}>
          Delete
        </Button>
      </div>
      <input
        ref={chooser}
        hidden
        type="file"
        accept="image/png,image/jpeg"
        onChange={({ target }) => {
          // The list can be empty when the choice is cancelled; then nothing is sent.
          if (target.files?.[0]) sendLogo(target.files[0]);
          // Emptied after each choice, because a browser fires no change event when the same file
          // is picked again. The File has already been handed over and stays usable.
          target.value = '';
        }}
      />
    </Card>
  );
}
