/*
 * Runs the promo code desk: counts over all codes, then tabs to edit codes, read reports and test
 * a code. The page loads the codes and the options, and the desk is drawn only once both are
 * there. The open tab and the chosen code live in the address, while the form being edited is
 * local state. Changes go through the deeds, which are given the reload of the code list.
 */
import { OctagonX, Plus } from 'lucide-react';
import { useState } from 'react';
import { promo_rupees } from '../../contract/promo.ts';
import type { ListedPromo, PromoOptions } from '../../contract/promo-desk.ts';
import { scrollBehavior } from '../frame/motion.ts';
import { useAuth } from '../frame/session.tsx';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { Counts } from '../kit/Counts.tsx';
import { counted, formatCount } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { useLoad } from '../kit/useLoad.ts';
import { mayLeave } from '../kit/useUnsaved.ts';
import { DeedsShown, useDeeds } from '../office/useDeeds.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { CodeList } from './promo/CodeList.tsx';
import { change, promoChanges } from './promo/changes.ts';
import { PROMO_DEFAULTS, type PromoForm } from './promo/form.ts';
import { PromoCodeForm } from './promo/PromoCodeForm.tsx';
import { PromoReport } from './promo/PromoReport.tsx';
import { PromoTest } from './promo/PromoTest.tsx';
import { promoCodeState } from './promo/words.ts';

/**
 * Doubles as the list of address keys, whose type is taken from it. The code is kept as text, so
 * ids are turned into strings before they go in.
 */
const USUAL = { tab: 'codes', code: '' };

const TABS = [
  { value: 'codes', label: 'Codes' },
  { value: 'report', label: 'Reports' },
  { value: 'test', label: 'Test a code' },
];

const toTop = () => scrollTo({ top: 0, behavior: scrollBehavior() });

export default function AdminPromo() {
  const list = useLoad(() => callAdmin<ListedPromo[]>('promo_list', { _quiet: true }));
  // Loaded apart from the codes, so the reload after a change fetches only the list again.
  const options = useLoad(() => callAdmin<PromoOptions>('promo_options', { _quiet: true }));
  return (
    <div className="grid grid-cols-1 gap-3">
      <Loaded of={list}>
        {(codes) => (
          <Loaded of={options}>
            {(known) => <Desk codes={codes} options={known} reload={list.reload} />}
          </Loaded>
        )}
      </Loaded>
    </div>
  );
}

function Desk({
  codes,
  options,
  reload,
}: {
  codes: ListedPromo[];
  options: PromoOptions;
  reload: () => unknown;
}) {
  const deeds = useDeeds(reload);
  // Null for anyone but the main admin. That hides Stop all and New code here, and tells the code
  // list that no changes are on offer.
  const changes = useAuth().user?.usertype === 'mainadmin' ? promoChanges(deeds) : null;
  const [address, go] = useAddress<keyof typeof USUAL>(USUAL);
  // The address can hold any text. An unknown tab falls back to the codes; otherwise none of the
  // three panels would show.
  const tab = TABS.some(({ value }) => value === address.tab) ? address.tab : 'codes';
  // The opening time serves as the form's key. Pressing New code twice passes the same defaults,
  // and only the new time makes React build a fresh form instead of keeping the old fields.
  const [editing, setEditing] = useState<{ start: PromoForm; opened: number }>();
  const running = codes.filter((code) => promoCodeState(code) === 'on').length;
  // Number lets counts and sums that arrive as text add up: '5' and '7' give 12. The key must name
  // a numeric field, as plain text would turn the total into NaN.
  const sum = (key: keyof ListedPromo) => codes.reduce((all, code) => all + Number(code[key]), 0);
  // The report and the test take the chosen code from here. Both are keyed by it, so another code
  // starts them afresh.
  const shared = { codes, options, chosen: address.code };

  // Messages of earlier deeds are cleared first, so they do not stand beside a view that they have
  // nothing to do with.
  function show(view: Partial<typeof USUAL>) {
    deeds.forget();
    go(view);
    toTop();
  }
  // The question about unsaved input has to come before the new state is set, because the new key
  // throws away the form that is open. If the user stays, nothing changes.
  function edit(start: PromoForm) {
    if (!mayLeave()) return;
    setEditing({ start, opened: Date.now() });
    show({ tab: 'codes' });
  }
  // The request is awaited before the form is closed. If it fails, the lines below are skipped and
  // the form stays open with what was typed. The deeds then get the finished answer, so no second
  // request goes out.
  async function save(form: PromoForm, t_pin: string) {
    const told = await change('promo_save', { ...form, t_pin });
    setEditing(undefined);
    toTop();
    await deeds.act(() => told);
  }
  return (
    <>
      <div className="flex flex-wrap items-center justify-end gap-2">
        <p className="min-w-0 flex-1 basis-80 text-dense text-soft">
          Every rule is yours. The bonus goes to the customer's wallet only after the payment, recharge or
          purchase succeeds.
        </p>
        {changes && running > 0 && (
          <Button kind="danger" icon={OctagonX} onClick={() => changes.stopAll(running)}>
            Stop all
          </Button>
        )}
        {changes && (
          <Button
            kind={editing || tab !== 'codes' ? 'plain' : 'main'}
            icon={Plus}
            onClick={() => edit(PROMO_DEFAULTS)}
          >
            New code
          </Button>
        )}
      </div>
      <Card>
        <Counts
          className="grid-cols-2 wide:grid-cols-4"
          counts={[
            ['Running now', formatCount(running), `${counted(codes.length, 'code')} in all`],
            ['Used today', formatCount(sum('uses_today'))],
            ['Bonus given today', promo_rupees(sum('given_today'))],
            ['Bonus given, all time', promo_rupees(sum('given'))],
          ]}
        />
      </Card>
      <Tabs label="Promo codes" tabs={TABS} value={tab} onChange={(next) => show({ tab: next })}>
        {/* A form that is half filled in waits while another tab is looked at. */}
        <div hidden={tab !== 'codes'} className="grid grid-cols-1 gap-3">
          {editing && (
            <PromoCodeForm
              key={editing.opened}
              start={editing.start}
              options={options}
              onSave={save}
              onClose={() => setEditing(undefined)}
            />
          )}
          <CodeList
            {...{ codes, options, changes }}
            onEdit={edit}
            onShow={(next, { id }) => show({ tab: next, code: String(id) })}
          />
        </div>
        {tab === 'report' && <PromoReport key={address.code} {...shared} />}
        {tab === 'test' && <PromoTest key={address.code} {...shared} />}
      </Tabs>
      <DeedsShown of={deeds} />
    </>
  );
}
