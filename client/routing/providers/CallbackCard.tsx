/*
 * Shows a provider's callback address with a copy button, and under it the parameter names and the
 * success and failed values the provider must send. Which text appears depends on the callback
 * fields of `provider`; nothing is loaded or changed here.
 */
import { Check, Copy } from 'lucide-react';
import type { DeskProvider } from '../../../contract/routing-desk.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { useCopied } from '../../kit/useCopied.ts';

/**
 * Takes only the address, so it can be used without the card. The icon and its label change
 * together while `copied` is true, so the feedback is not in the picture alone.
 */
export function CallbackAddress({ address }: { address: string }) {
  const { copied, copy } = useCopied(address, 1_800);
  return (
    <p className="flex items-center gap-1 rounded-small bg-card pl-3">
      <code className="wrap-anywhere min-w-0 flex-1 py-2 text-sm">{address}</code>
      <IconButton icon={copied ? Check : Copy} label={copied ? 'Copied' : 'Copy'} onClick={copy} />
    </p>
  );
}

/** Where a provider reports how an order ended, and what it must send. */
export function CallbackCard({ provider }: { provider: DeskProvider }) {
  const { callback_url, callback_verified, callback_status_value, callback_order_id_value } = provider;
  // Elsewhere a report is read in its company's own form.
  const readsKeys = callback_url.includes('/callback.php/');
  // Pairs of our meaning and the provider's parameter name. Pairs without a name are dropped, so
  // with only `st` and `oid` set the text reads "Status = st; Order id = oid; ".
  const fields = [
    ['Status', callback_status_value],
    ['Order id', callback_order_id_value],
    ['Operator id', provider.callback_operator_id_value],
    ['Message', provider.callback_remark],
  ].filter(([, name]) => name);

  // Status and order id are both needed before the parameters are listed. If either is missing,
  // the hint to fill them appears only for addresses where `readsKeys` holds; for other addresses
  // neither text is shown. `callback_verified` is looked at separately and decides the words
  // beside the heading and the last notice.
  return (
    <div className="grid gap-2 rounded-field bg-sunk p-4 text-dense">
      <p>
        <b>Callback URL</b>{' '}
        <span className="text-soft">
          {callback_verified ? 'checked with the provider' : 'secret key inside (no status URL)'}
        </span>
      </p>
      <CallbackAddress address={callback_url} />
      {callback_status_value && callback_order_id_value ? (
        <p className="text-soft">
          The provider must send (GET or POST): {fields.map(([label, name]) => `${label} = ${name}; `)}
          success = {provider.callback_success_value || '-'}, failed = {provider.callback_failed_value || '-'}
        </p>
      ) : (
        readsKeys && (
          <p className="text-wait">
            Callback keys are not set: open Edit details and fill the callback status / order id fields, or
            this provider cannot send callbacks.
          </p>
        )
      )}
      {!callback_verified && (
        <p className="text-wait">
          This provider has no status-check URL, so the key in the address is the only proof. Never share this
          address.
        </p>
      )}
    </div>
  );
}
