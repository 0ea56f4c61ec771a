/*
 * Gives the office the shop's setup on one page: the rules, a key card for each of two networks,
 * and the postback values to copy. What it shows comes from state, and what it changes goes out
 * through change, which both key cards are handed too. The rules take one step more: RulesCard
 * gives its fields to saveRules, which asks for confirmation in deeds.dialog before they are sent.
 */
import { Card } from '../../kit/Card.tsx';
import { CopyButton } from '../../kit/CopyButton.tsx';
import { counted, formatCount } from '../../kit/format.ts';
import { useDeeds } from '../../office/useDeeds.tsx';
import { type Desk, lastRead } from './desk.ts';
import { KeyCard } from './KeyCard.tsx';
import { RulesCard } from './RulesCard.tsx';

const KeyState = ({ saved }: { saved: boolean }) => (
  <b className={saved ? 'text-ok' : 'text-bad'}>{saved ? 'saved' : 'not saved'}</b>
);

export function SetupTab({ state, change }: Desk) {
  // key_set here, with campaigns_at and txn_at of the state, belongs to the Cuelinks card; vc
  // holds the same facts for the vCommission card, along with its counts and its sample.
  const { settings, key_set, vc, hook_url, hook_secret } = state;
  // The callback has nothing to do, because change itself brings the state up to date.
  const deeds = useDeeds(() => {});
  // Sends nothing yet: it opens the question, and run is called with the answer.
  const saveRules = (fields: object) =>
    deeds.ask({
      title: 'Rules',
      question: 'Save these rules?',
      effect: 'They hold at once, also for sales that are still waiting.',
      action: 'Save rules',
      // t_pin comes from the confirmation and stands last, so a field of the same name could not
      // replace it.
      run: ({ t_pin }) => change('shop_settings_save', { ...fields, t_pin }),
    });
  // RulesCard has the settings' JSON as its key, so changed settings mount it anew and drop what
  // was being typed, while equal settings leave it alone. For Cuelinks, least is 1 until a key is
  // saved and then 0, which lets an empty field keep the saved key; for vCommission it stays 10.
  // Each entry of calls is a label, an action and its parameters.
  return (
    <div className="grid grid-cols-1 gap-3">
      <RulesCard key={JSON.stringify(settings)} rules={settings} onSave={saveRules} />
      {deeds.dialog}
      <KeyCard
        network="Cuelinks"
        title="2. Cuelinks key"
        about={
          <>
            Paste the API key (v3) from the Cuelinks API Key page. It stays on the server and is never shown
            again. Leave empty to keep the saved key. Key: <KeyState saved={key_set} />
          </>
        }
        saved={key_set}
        save={{ action: 'shop_save_key', least: key_set ? 0 : 1 }}
        calls={[
          ['Test the key', 'shop_ping', {}],
          ['Read shops now', 'shop_sync', { what: 'campaigns' }],
          ['Read sales now', 'shop_sync', { what: 'txns' }],
        ]}
        change={change}
      >
        <p>
          Shops last read: {lastRead(state.campaigns_at)} · sales last read: {lastRead(state.txn_at)} (the
          server reads them every few minutes while the master switch is ON).
        </p>
      </KeyCard>
      <KeyCard
        network="vCommission"
        title="3. vCommission key (second source of shops and deals)"
        about={
          <>
            In vCommission open Integration, API, create your API key and paste it here. It stays on the
            server and is never shown again. Key: <KeyState saved={vc.key_set} />. New shops start OFF: read
            the shops, then switch on the ones you want in the Shops tab (the same stores in both networks are
            shown once to customers).
          </>
        }
        saved={vc.key_set}
        save={{ action: 'shop_save_vckey', least: 10 }}
        calls={[
          ['Test the key', 'shop_ping', { src: 'vc' }],
          ['Read shops now', 'shop_sync', { what: 'vc_campaigns' }],
          ['Read deals now', 'shop_sync', { what: 'vc_deals' }],
          ['Read sales now', 'shop_sync', { what: 'vc_txns' }],
        ]}
        change={change}
      >
        <p>
          {formatCount(vc.shops)} shops read ({formatCount(vc.on)} ON) · {counted(vc.deals, 'deal')} ·{' '}
          {counted(vc.sales, 'sale')}. Shops last read: {lastRead(vc.campaigns_at)} · deals:{' '}
          {lastRead(vc.deals_at)} · sales: {lastRead(vc.txn_at)} (read by the server by itself while the
          master switch is ON).
        </p>
        {vc.sample && (
          <details className="group">
            <summary className="py-2 font-medium text-brand">
              <span className="group-open:hidden">Show</span>
              <span className="hidden group-open:inline">Hide</span> one shop as the network sends it (to
              check the payout)
            </summary>
            <code className="wrap-anywhere block rounded-field bg-sunk p-3 text-sm">{vc.sample}</code>
          </details>
        )}
      </KeyCard>
      <Card title="4. Postback (optional, faster)">
        <div className="grid grid-cols-1 gap-2 text-dense">
          <p className="text-soft">
            In Cuelinks, Global Postback, Create, Transaction Update, use this URL and add one constant
            parameter named <b className="text-ink">secret</b> with the value below. All statuses. Without it
            the server still picks sales up by itself.
          </p>
          <ToCopy name="URL" text={hook_url} />
          <ToCopy name="secret" text={hook_secret} />
        </div>
      </Card>
    </div>
  );
}

/**
 * An empty text shows the note in its place and gets no copy button. This const may stand below
 * SetupTab, as it is read when SetupTab renders, after the module has run.
 */
const ToCopy = ({ name, text }: { name: string; text: string }) => (
  <p className="flex min-h-11 items-center rounded-field bg-sunk pl-3">
    <span className="wrap-anywhere flex-1 py-2">
      {name}: <code>{text || '(saved with the key)'}</code>
    </span>
    {text && <CopyButton text={text} label={`Copy the ${name}`} />}
  </p>
);
