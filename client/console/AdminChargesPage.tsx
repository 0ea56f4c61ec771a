/*
 * Lists the fees in groups, takes new amounts and saves them together under a PIN. One `edits`
 * object is shared: the cards write to it, `Totals` reads the amounts from it as they are typed,
 * and the bar counts and sends its changes. The search narrows the cards only, since `Totals` is
 * given all items.
 */
import { IdCard, Landmark, type LucideIcon, Settings, ShieldCheck, User } from 'lucide-react';
import { useState } from 'react';
import type { Charge, Charges } from '../../contract/sites.ts';
import { Card } from '../kit/Card.tsx';
import { Counts } from '../kit/Counts.tsx';
import { wholeRupees } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { SearchField } from '../kit/SearchField.tsx';
import { toast } from '../kit/toast.ts';
import { useLoad } from '../kit/useLoad.ts';
import { usePinSave } from '../office/usePinSave.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { ChargeCard } from './charges/ChargeCard.tsx';
import { BankPrices, ChargeRules } from './charges/ChargeNotes.tsx';
import { ChangesBar } from './settings/ChangesBar.tsx';
import { type Edits, useEdits } from './settings/useEdits.ts';

const ICONS: Record<string, LucideIcon> = {
  Account: User,
  'PAN & identity': IdCard,
  Services: ShieldCheck,
  Banking: Landmark,
};

function Heading({ group }: { group: string }) {
  // A group without an icon of its own gets the gear.
  const Icon = ICONS[group] ?? Settings;
  return (
    <h2 className="mt-1 mb-2 flex items-center gap-2 px-1 font-semibold text-soft">
      <Icon aria-hidden className="size-4.5" /> {group}
    </h2>
  );
}

/**
 * Case and outer spaces do not count. An empty search matches every charge, because any text
 * includes the empty one.
 */
const mentions = ({ label, when, where, group }: Charge, text: string) =>
  `${label} ${when} ${where} ${group}`.toLowerCase().includes(text.trim().toLowerCase());

/** Every fee that a user pays to start a service. */
export default function AdminCharges() {
  const charges = useLoad(() => callAdmin<Charges | null>('charges_get', { _quiet: true }));
  // The answer may be null or come without a list. The page then goes on with no items, and the
  // text about a search without a match stays away too.
  const items = Array.isArray(charges.data?.items) ? charges.data.items : [];
  // The amounts become text here, as fields hold text; the charge's key links a field to its saved
  // value.
  const edits = useEdits(Object.fromEntries(items.map(({ key, value }) => [key, String(value)])));
  const [search, setSearch] = useState('');
  const saving = usePinSave();
  const save = () =>
    saving.save('charges_save', edits.changes, async () => {
      // The new amounts are fetched before the edits are dropped. The other way round, the fields
      // would fall back on the earlier answer until the new one came.
      await charges.reload();
      edits.clear();
      toast('Saved.');
    });
  const shown = items.filter((item) => mentions(item, search));
  // A set keeps the order of first appearance, so the groups follow the order of the charges, and
  // a group without a match is left out.
  const groups = [...new Set(shown.map(({ group }) => group))];

  return (
    <div className="grid grid-cols-1 gap-3 [&_section_input]:scroll-mb-48">
      <Loaded of={charges}>
        {(answer) => (
          <>
            <Totals items={items} edits={edits} />
            <SearchField placeholder="Search a service" value={search} onChange={setSearch} />
            {groups.map((group) => (
              <section key={group} aria-label={group}>
                <Heading group={group} />
                <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
                  {shown
                    .filter((charge) => charge.group === group)
                    .map((charge) => (
                      <ChargeCard key={charge.key} charge={charge} edits={edits} />
                    ))}
                </div>
              </section>
            ))}
            {items.length > 0 && shown.length === 0 && (
              <p className="py-6 text-center text-soft">No service matches your search.</p>
            )}
            <BankPrices prices={answer?.bank_prices ?? {}} />
            <ChargeRules />
            <ChangesBar
              of={saving}
              count={edits.count}
              pinLabel="Your transaction PIN"
              action="Save"
              onSave={save}
            />
          </>
        )}
      </Loaded>
    </div>
  );
}

function Totals({ items, edits }: { items: Charge[]; edits: Edits }) {
  // An emptied field or one that holds no number counts as 0, so a half-typed amount cannot turn
  // the sums into NaN.
  const feeOf = ({ key }: Charge) => Number(edits.field(key).value) || 0;
  // Charges that come back (`every` is set) are in neither the sums nor the count of one-time
  // fees.
  const once = items.filter(({ every }) => !every);
  // Whoever starts everything has one account, and so pays one of their fees.
  const accounts = once.filter(({ group }) => group === 'Account').map(feeOf);
  const services = once
    .filter(({ group }) => group !== 'Account')
    .reduce((sum, charge) => sum + feeOf(charge), 0);
  const highest = Math.max(0, ...accounts);
  // With account fees of 100 and 250 and services of 400, the sums are 500 and 650, shown as a
  // range. `highest` stands in the minimum as well, so that without account fees it gives 0 and
  // not Infinity; both sums are then equal and the set below shows one.
  const sums = [Math.min(highest, ...accounts), highest].map((fee) =>
    wholeRupees(Math.round(services + fee)),
  );
  return (
    <Card
      title="What a user pays to start a service"
      note="Every service that needs an activation is listed here. Taken from the user's wallet. Set 0 to make it free."
    >
      <Counts
        className="max-w-2xl grid-cols-3 items-end"
        counts={[
          ['fees listed', items.length],
          ['one-time fees on', `${once.filter((charge) => feeOf(charge) > 0).length}/${once.length}`],
          ['if a user starts everything', [...new Set(sums)].join(' to ')],
        ]}
      />
    </Card>
  );
}
