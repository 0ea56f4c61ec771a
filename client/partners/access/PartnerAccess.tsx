/*
 * Lets the office change the callbacks, allowed servers and keys of one partner. It builds on the
 * same parts as the partner's own page but sends admin actions that carry the partner's id. The
 * row comes from the parent, so a deed calls the server and then the parent's reload, which is to
 * bring the new row back down.
 */
import { X } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { NewKeys, PartnerRow } from '../../../contract/partners.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { AllowedIps } from './AllowedIps.tsx';
import { Callbacks } from './Callbacks.tsx';
import { FreshKeys, KEY_EXISTS, NewKeysForm } from './Keys.tsx';

const CALLBACK_FIELDS = {
  callback: { label: 'Callback URL (recharge result is posted here)', placeholder: 'https://' },
  nsdl_callback_url: { label: 'NSDL callback URL', placeholder: 'https://' },
};

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="grid grid-cols-1 gap-3 border-line border-t pt-4">
    <h3 className="font-semibold">{title}</h3>
    {children}
  </section>
);

/** What the office can do for one partner. */
export function PartnerAccess({ partner, reload }: { partner: PartnerRow; reload: () => Promise<void> }) {
  const { id } = partner;
  // Nothing here sets it back to null: once keys are made, they stand in the place of the form for
  // as long as this component stays mounted.
  const [keys, setKeys] = useState<NewKeys | null>(null);

  // Resolves to the words that Callbacks or AllowedIps shows as success, and only after the
  // reload. A rejected call skips both and ends in the error box of the part that ran it.
  async function change(action: string, fields: object, told = '') {
    // The fields are spread after id and would overwrite it, so none of them may be called id.
    // That is why the removal of an address sends ip_id.
    await callAdmin(action, { id, ...fields, _quiet: true });
    await reload();
    return told;
  }

  async function makeKeys(t_pin: string) {
    // The keys are kept before the reload, so they are not lost if that fails.
    setKeys(await callAdmin<NewKeys>('partner_keys', { id, t_pin, _quiet: true }));
    await reload();
  }

  return (
    <div className="grid grid-cols-1 gap-4">
      <Callbacks
        saved={partner}
        fields={CALLBACK_FIELDS}
        action="Save URLs"
        save={(edited) => change('partner_save', edited, 'Saved.')}
      />
      <Section title="Allowed IP addresses">
        <AllowedIps
          ips={partner.ips}
          empty="No IP yet."
          action="Add"
          add={(ip) => change('partner_ip_add', { ip }, 'IP added.')}
          remover={(row, run) => (
            <IconButton
              icon={X}
              label="Remove"
              onClick={() => run(() => change('partner_ip_remove', { ip_id: row.id }))}
            />
          )}
        />
      </Section>
      <Section title="API key and secret">
        <p className="text-dense text-soft">
          {partner.has_key ? KEY_EXISTS : 'No key yet.'} Your own transaction PIN is needed.
        </p>
        {keys ? (
          <FreshKeys keys={keys} />
        ) : (
          <NewKeysForm
            pinLabel="Your PIN"
            action="New keys"
            question={partner.has_key && 'Create new keys? The old keys stop working.'}
            make={makeKeys}
          />
        )}
      </Section>
    </div>
  );
}
