/*
 * Shows how the MobiKwik connection stands and offers to create its provider while none exists.
 * Everything on the card is read from one `info` load that the parent owns, and the same load's
 * `reload` is given to `useDeeds`. The create button only opens a question; the request goes out
 * from the `run` callback, once the PIN has been given.
 */
import { Link } from 'react-router';
import type { MobikwikInfo } from '../../../contract/biller-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { Fold } from '../../kit/Fold.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import type { useLoad } from '../../kit/useLoad.ts';
import { DeedsShown, useDeeds } from '../../office/useDeeds.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * Turns the loaded info into label and value pairs for the tiles. The card walks them with
 * `Object.entries`, so the order written here is the order on screen, and each label doubles as
 * the React key and must stay unique. A `provider_id` of 7 gives "Created (id 7)", while a missing
 * or zero one gives "Not created". Counts stay numbers, so a zero is shown as 0.
 */
const tilesOf = ({ provider_id, mapped, switched, pending }: MobikwikInfo) => ({
  Provider: provider_id ? `Created (id ${provider_id})` : 'Not created',
  'Operator ids entered': mapped,
  'Operators switched to MobiKwik': switched,
  'Waiting orders': pending,
});

export function Connection({ info }: { info: ReturnType<typeof useLoad<MobikwikInfo>> }) {
  // Takes the parent's reload rather than loading again here, so the tiles and the create button
  // depend on one copy of the data. The button and its hint are drawn only while `provider_id` is
  // empty, so fresh info is what makes them go away.
  const deeds = useDeeds(info.reload);
  const create = () =>
    deeds.ask({
      title: 'Create MobiKwik provider',
      question: 'Create the provider?',
      effect: 'It starts switched off and without keys.',
      action: 'Create',
      // `t_pin` comes from the dialog that `ask` opens and is not kept in this component. The
      // server's answer is dropped in favour of a fixed sentence, and a rejected call skips the
      // `then`, so "Created." cannot appear after a failure.
      run: ({ t_pin }) => callAdmin('mk_setup', { t_pin, _quiet: true }).then(() => 'Created.'),
    });
  return (
    <Card title="MobiKwik bill payments (BBPS)">
      <Loaded of={info}>
        {(now) => (
          <div className="grid grid-cols-1 gap-3 text-dense">
            <p className="wrap-anywhere text-soft">
              Host {now.base || 'not set'} · key version {now.key_version} · client{' '}
              {now.client_id || 'not set'} ·{' '}
              <b className={now.ready ? 'text-ok' : 'text-bad'}>
                {now.ready ? 'credentials loaded' : `credentials missing: ${now.missing.join(', ') || '-'}`}
              </b>
            </p>
            <dl className="grid grid-cols-2 gap-2 wide:grid-cols-4">
              {Object.entries(tilesOf(now)).map(([label, value]) => (
                <div key={label} className="grid content-between rounded-field bg-sunk px-3.5 py-2.5">
                  <dt className="text-sm text-soft">{label}</dt>
                  <dd className="font-semibold text-base tabular-nums">{value}</dd>
                </div>
              ))}
            </dl>
            {!now.provider_id && (
              <>
                <p>
                  Create the provider once, then enter MobiKwik operator ids in{' '}
                  <Link to="/admin/apis" className="font-medium text-brand underline">
                    APIs
                  </Link>{' '}
                  and switch the bill operators to it.
                </p>
                <Button onClick={create} className="justify-self-start">
                  Create MobiKwik provider
                </Button>
              </>
            )}
            {now.columns.length > 0 && (
              <Fold title="What is saved on the API page (values hidden)">
                <Facts
                  rows={now.columns.map(({ column, length, looks_like }) => [
                    column,
                    `${length} characters, ${looks_like}`,
                  ])}
                />
              </Fold>
            )}
            <p className="text-sm text-soft">
              Waiting payments are checked automatically by the cron job (first check only after 15 minutes,
              as MobiKwik requires). A new token is fetched only when the old one is about to end.
            </p>
          </div>
        )}
      </Loaded>
      <DeedsShown of={deeds} />
    </Card>
  );
}
