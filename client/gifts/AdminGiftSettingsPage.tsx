/*
 * Edits the limits, the low wallet rule and the webhook secret for gift cards in one form with one
 * save button. The form is the loaded settings overlaid with whatever has been typed, so a reload
 * updates untouched fields and keeps the edits. Saving sends the whole form with the PIN, loads
 * the settings again and then clears the edits. The wallet and readiness cards read the same
 * loaded settings.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import type { GiftSettings } from '../../contract/gift-desk.ts';
import { Button, buttonLook } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { Outcome } from '../kit/Outcome.tsx';
import { PinField } from '../kit/PinField.tsx';
import { Switch } from '../kit/Switch.tsx';
import { TextField } from '../kit/TextField.tsx';
import { typedDecimal } from '../kit/typed-decimal.ts';
import { useAction } from '../kit/useAction.ts';
import { useUnsaved } from '../kit/useUnsaved.ts';
import { told } from '../shell/callAdmin.ts';
import { useDesk } from './desk/calls.ts';
import { Readiness } from './desk/settings/Readiness.tsx';
import { WalletCard } from './desk/settings/WalletCard.tsx';
import { WebhookCard } from './desk/settings/WebhookCard.tsx';

/**
 * Each key names a field of the settings, of the form and of the save request, so renaming one
 * here changes what is sent.
 */
const LIMITS = [
  ['order_max', 'Biggest single order (₹)'],
  ['day_max', 'Per user per day (₹)'],
  ['total_day', 'All users together per day (₹, 0 = no limit)'],
  ['min_bal', 'Wallet alert level (₹)'],
] as const;

/**
 * Keys are path segments under /admin/, so 'gift-rates' links to /admin/gift-rates.
 */
const PAGES = {
  'gift-brands': 'Brands & margin',
  'gift-rates': 'Commission',
  'gift-orders': 'Orders',
  'webhook-log': 'Webhook log',
  services: 'Services',
};

export default function AdminGiftSettings() {
  const page = useDesk<GiftSettings>('gift_settings');
  return (
    <div className="grid grid-cols-1 gap-3">
      <Loaded of={page}>{(settings) => <Settings settings={settings} reload={page.reload} />}</Loaded>
    </div>
  );
}

function Settings({ settings, reload }: { settings: GiftSettings; reload: () => Promise<unknown> }) {
  // The settings as form text, rebuilt at each render. A limit of 0 becomes an empty field:
  // total_day 0 gives '', and its placeholder shows '0'. The cast is needed since
  // Object.fromEntries loses the key names. The secret starts empty, so any text in it means that
  // a new one is being entered.
  const saved = {
    ...(Object.fromEntries(LIMITS.map(([key]) => [key, String(settings[key] || '')])) as Record<
      (typeof LIMITS)[number][0],
      string
    >),
    block_low: settings.block_low ? '1' : '0',
    hook_secret: '',
  };
  const [typed, setTyped] = useState<Partial<typeof saved>>({});
  const [pin, setPin] = useState('');
  const { err, ok, busy, run } = useAction();
  // Typed values win over saved ones. Spreading saved first also keeps the key order the same,
  // which the comparison by JSON text below depends on.
  const form = { ...saved, ...typed };
  // Compares values and not whether something was typed, so changing 500 to 600 and back to 500
  // counts as saved. The PIN is held apart from the form and doesn't count as an unsaved change.
  useUnsaved(JSON.stringify(form) !== JSON.stringify(saved));
  const type = (key: keyof typeof saved, text: string) => setTyped({ ...typed, [key]: text });
  const save = async () => {
    // An emptied total_day is sent as '0', which its label defines as no limit. The other limits
    // are sent as typed, even when empty.
    await told('gift_settings_save', { ...form, total_day: form.total_day || '0', t_pin: pin });
    // Awaited before the edits are cleared; otherwise the fields would fall back to the old
    // settings until the new ones arrive. If the save or the reload fails, the lines below don't
    // run, so the edits and the PIN stay for another try.
    await reload();
    setTyped({});
    setPin('');
    return 'Saved.';
  };
  // The save button asks for a PIN of at least 4 characters only when a secret has been typed;
  // limits alone can be saved without one. A failure is passed both to the PIN field and to
  // Outcome.
  return (
    <>
      <Readiness settings={settings} />
      <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
        <WalletCard settings={settings} reload={reload} />
        <Card title="Limits and safety">
          <div className="grid grid-cols-1 gap-3">
            {LIMITS.map(([key, label]) => (
              <TextField
                key={key}
                label={label}
                inputMode="decimal"
                placeholder={key === 'total_day' ? '0' : ''}
                value={form[key]}
                onChange={(text) => type(key, typedDecimal(text))}
              />
            ))}
            <Switch
              label="Stop selling when the Hubble wallet is too low"
              hint='If the last wallet reading is smaller than the order, the user is told "not available" before any money is taken. Needs a wallet reading from the last hour.'
              checked={form.block_low === '1'}
              onChange={(on) => type('block_low', on ? '1' : '0')}
            />
          </div>
        </Card>
      </div>
      <WebhookCard
        settings={settings}
        secret={form.hook_secret}
        onSecret={(text) => type('hook_secret', text)}
      >
        <PinField
          label="Your PIN (needed only when you change the secret)"
          value={pin}
          onChange={setPin}
          failure={err}
        />
      </WebhookCard>
      <Outcome err={err} ok={ok} />
      <Button
        size="large"
        busy={busy}
        disabled={form.hook_secret !== '' && pin.length < 4}
        onClick={() => run(save)}
        className="wide:justify-self-start"
      >
        Save settings
      </Button>
      <nav aria-label="Related pages" className="flex flex-wrap gap-2">
        {Object.entries(PAGES).map(([page, name]) => (
          <Link key={page} to={`/admin/${page}`} className={buttonLook({ kind: 'plain', size: 'small' })}>
            {name}
          </Link>
        ))}
      </nav>
    </>
  );
}
