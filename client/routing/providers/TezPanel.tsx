/*
 * Lists the steps for setting up TezExchange and checks its wallet on request. The callback
 * address comes from the provider's row, while the wallet figures are fetched by `check` and kept
 * here.
 */
import { useState } from 'react';
import type { DeskProvider, TezBalance } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { CallbackAddress } from './CallbackCard.tsx';

/**
 * Tests for null and not for falsiness, so an amount of 0 is still printed as money and '-' is
 * left for a missing one.
 */
const shown = (amount: number | null) => (amount === null ? '-' : formatMoney(amount));

export function TezPanel({ provider }: { provider: DeskProvider }) {
  const [wallet, setWallet] = useState<TezBalance>();
  const { err, busy, run } = useAction();
  async function check() {
    // Clears the old figures first, so a failed check does not leave them standing beside its
    // error. MobikwikPanel, in contrast, keeps its last answer.
    setWallet(undefined);
    // The id tells the server which provider's wallet to read.
    setWallet(await callAdmin<TezBalance>('tez_balance', { id: provider.api_id, _quiet: true }));
  }
  return (
    <div className="grid grid-cols-1 gap-3 rounded-field bg-sunk p-4 text-dense">
      <b>TezExchange setup</b>
      <ol className="list-decimal space-y-1.5 pl-5">
        <li>Edit &gt; Login &amp; keys: enter the API key and the webhook signing secret.</li>
        <li>On the TezExchange API Docs page, add your server's IP to the whitelist.</li>
        <li className="space-y-1.5">
          <p>On the same page, set this callback (webhook) URL:</p>
          <CallbackAddress address={provider.callback_url} />
        </li>
        <li>Check the balance below (free test of key and IP).</li>
        <li>Check the operator codes (Codes), switch this API on, then choose it for one operator first.</li>
      </ol>
      <Button kind="plain" size="small" busy={busy} onClick={() => run(check)} className="justify-self-start">
        Check balance
      </Button>
      <ErrorBox msg={err} />
      {wallet && (
        <p role="status" className="font-medium tabular-nums">
          Available {shown(wallet.available)} · Wallet {shown(wallet.balance)} · Hold {shown(wallet.hold)} ·
          Escrow {shown(wallet.escrow)}
          {!wallet.active && <span className="text-bad"> · Account is not active</span>}
        </p>
      )}
    </div>
  );
}
