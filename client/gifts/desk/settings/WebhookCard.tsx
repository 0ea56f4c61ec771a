/*
 * Shows the address that Hubble calls, how the last call went, and the field for the webhook
 * secret. The secret being typed belongs to the parent: this card gets it as a prop and reports
 * each change through onSecret, and it has no save action of its own. Only whether the secret is
 * readable on the screen is kept here. What the parent passes as children stands right below the
 * field. The saved secret is not among the values shown; the settings only tell whether there is
 * one.
 */
import { Eye, EyeOff } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import type { GiftSettings } from '../../../../contract/gift-desk.ts';
import { Badge } from '../../../kit/Badge.tsx';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { CopyButton } from '../../../kit/CopyButton.tsx';
import { Fold } from '../../../kit/Fold.tsx';
import { dateText } from '../../../kit/format.ts';
import { IconButton } from '../../../kit/IconButton.tsx';
import { randomHex } from '../../../kit/randomHex.ts';
import { TextField } from '../../../kit/TextField.tsx';
import { CopyAction } from '../../CopyAction.tsx';
import { LINK } from './Readiness.tsx';

/**
 * Names for display only: they become the badges at the foot of the card and decide nothing about
 * which calls are accepted. Each is also its own React key, so none may appear twice.
 */
const HANDLED = ['Order finished', 'Brand updated', 'Discount changed', 'Wallet low'];

/**
 * Takes no props and holds plain text, so it reads the same whether or not a secret is saved. The
 * button name "Make one" quoted in it has to match the button further down.
 */
const Explanation = () => (
  <Fold title={<b className="font-semibold">What is the webhook secret?</b>}>
    <p>
      <b>It is a shared password between Hubble and us.</b> Hubble uses it to sign every message it sends, and
      puts the signature in the <code>X-Verify</code> header. We calculate the signature again with the same
      secret. If both match, the message really came from Hubble.
    </p>
    <p>
      Without it anyone who knows the URL could send a fake "order success" and we would believe it. With a
      wrong secret every real message from Hubble is refused.
    </p>
    <ol className="grid list-decimal gap-1 pl-5">
      <li>Open the Hubble portal → Configuration → Webhooks (production).</li>
      <li>
        If the portal <b>shows</b> a secret or signing key, copy it and paste it below.
      </li>
      <li>
        If the portal lets you <b>type your own</b>, press "Make one" below, copy it, and put the same value
        in Hubble and here.
      </li>
      <li>
        If you cannot find it, ask Hubble support: "What is the webhook signing secret for our production
        account?"
      </li>
    </ol>
    <p>
      Save it here, then ask Hubble to send a test. The Webhook log shows "accepted" when it matches. If it
      says refused, the log tells why.
    </p>
  </Fold>
);

/**
 * The parent owns the secret because the PIN field, passed as children, belongs to the same
 * change.
 */
interface Props {
  settings: GiftSettings;
  /**
   * The text now in the field, not the saved secret. While it is empty the reminder to copy it
   * stays away, and the placeholder tells whether one is saved already.
   */
  secret: string;
  /**
   * Gets the whole new value, either typed or made here. Typed text arrives with all white space
   * removed, so a pasted "ab cd" with a line end is passed on as "abcd"; a stray space would
   * otherwise become part of the secret and break the signature check.
   */
  onSecret: (secret: string) => void;
  /** The PIN that a new secret needs. */
  children: ReactNode;
}

export function WebhookCard({ settings, secret, onSecret, children }: Props) {
  // Without a last call the card says that none was received. Otherwise only an ok of exactly 1
  // reads as accepted, and any other value as refused.
  const { webhook_url, last_hook: last } = settings;
  // Starts hidden, so the field is a password field until the eye button or a newly made secret
  // opens it.
  const [shown, setShown] = useState(false);
  // Replaces whatever is in the field. Nothing is saved by this: the new value only goes to the
  // parent, just as typed text does.
  const make = () => {
    onSecret(randomHex(24));
    // A made secret has to be put into the Hubble portal too, so it is made readable at once
    // instead of staying behind dots.
    setShown(true);
  };
  return (
    <Card
      title="Webhook"
      note="Hubble calls this address when an order finishes, a brand or its discount changes, or the wallet runs low. Set it in the Hubble portal (Configuration → Webhooks, production)."
    >
      <div className="grid grid-cols-1 gap-3 text-dense">
        <TextField
          label="Webhook URL"
          readOnly
          value={webhook_url}
          onChange={() => {}}
          end={<CopyButton text={webhook_url} label="Copy the address" />}
        />
        <p className="wrap-anywhere">
          {last
            ? `Last call ${dateText(last.created_at)}: ${last.ok === 1 ? 'accepted' : 'refused'}${last.message && ` (${last.message})`}`
            : 'No call received yet.'}
          <span className="block text-soft">
            {settings.hooks_ok} accepted · {settings.hooks_bad} refused ·{' '}
            <Link to="/admin/webhook-log" className={LINK}>
              Webhook log
            </Link>
          </span>
        </p>
        <div className="rounded-field bg-sunk px-4">
          <Explanation />
        </div>
        <div className="flex flex-wrap items-end gap-2">
          <TextField
            label="Webhook secret"
            type={shown ? 'text' : 'password'}
            autoComplete="new-password"
            placeholder={settings.has_hook_secret ? 'saved: leave empty to keep it' : 'paste the secret here'}
            value={secret}
            onChange={(typed) => onSecret(typed.replace(/\s/g, ''))}
            end={
              <IconButton
                icon={shown ? EyeOff : Eye}
                label={shown ? 'Hide' : 'Show'}
                onClick={() => setShown(!shown)}
              />
            }
            className="flex-1 basis-64"
          />
          <Button kind="plain" size="large" onClick={make}>
            Make one
          </Button>
        </div>
        {secret && (
          <p className="flex items-center justify-between gap-3 text-wait">
            Copy it before saving: after saving it is never shown again.
            <CopyAction text={secret}>Copy</CopyAction>
          </p>
        )}
        {children}
        <p className="flex flex-wrap items-center gap-1.5 text-soft">
          Handled:{' '}
          {HANDLED.map((event) => (
            <Badge key={event}>{event}</Badge>
          ))}
        </p>
      </div>
    </Card>
  );
}
