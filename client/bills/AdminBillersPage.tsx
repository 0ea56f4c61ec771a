/*
 * The admin page for the MobiKwik biller catalogue: a summary on top, and below it tabs for
 * billers, categories, sheet imports and settings. A single load of the catalogue state feeds the
 * summary, the categories of two tabs and the saved settings. Parts that change the catalogue get
 * reload as onChanged, so that after a change the state is fetched again and the counts above
 * agree with what the tabs show.
 */
import type { CatalogueState } from '../../contract/biller-desk.ts';
import { Card } from '../kit/Card.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { PageTabs } from '../office/PageTabs.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { BillerTable } from './office/BillerTable.tsx';
import { CategorySwitches } from './office/CategorySwitches.tsx';
import { LastCalls } from './office/LastCalls.tsx';
import { SettingsForm } from './office/SettingsForm.tsx';
import { CommissionImport } from './sheets/CommissionImport.tsx';
import { ListImport } from './sheets/ListImport.tsx';
import { OperatorImport } from './sheets/OperatorImport.tsx';

/**
 * Spread from the whole state, of which it reads only counts and settings. The warning about
 * billers without a commission rate appears only above zero: with no_comm = 3 it reads "3 on
 * without a commission rate", with 0 the phrase and its dot are both left out. The comparison with
 * 0 matters, since a bare 0 before && would be printed by React.
 */
const Counts = ({ counts, settings }: CatalogueState) => (
  <>
    {counts.billers} billers · {counts.active} switched on · {counts.review} to review · {counts.missing} no
    longer in the sheet · {counts.linked} linked to an operator ·{' '}
    {counts.no_comm > 0 && (
      <>
        <b className="font-semibold text-wait">{counts.no_comm} on without a commission rate</b> ·{' '}
      </>
    )}
    Master switch: <b className={settings.on ? 'text-ok' : 'text-bad'}>{settings.on ? 'ON' : 'OFF'}</b>
  </>
);

/** The catalogue of billers: what is on sale, and where it comes from. */
export default function AdminBillers() {
  // The state is held here, above the tabs, so that they share one answer. The tabs are built
  // inside Loaded and take their data from now, the loaded value, so they need not handle a state
  // that is still absent.
  const state = useLoad(() => callAdmin<CatalogueState>('mkb_state', { _quiet: true }));
  // Passed down as a bare function, so the tabs can ask for fresh data without knowing how or from
  // where it is loaded.
  const { reload } = state;
  return (
    <div className="grid grid-cols-1 gap-3">
      <Loaded of={state}>
        {(now) => (
          <>
            <Card title="MobiKwik bill payments" note={<Counts {...now} />} className="*:mb-0" />
            <PageTabs
              label="Catalogue"
              tabs={[
                {
                  value: 'billers',
                  label: 'Billers',
                  page: <BillerTable categories={now.categories} onChanged={reload} />,
                },
                {
                  value: 'categories',
                  label: 'Categories',
                  page: <CategorySwitches categories={now.categories} onChanged={reload} />,
                },
                {
                  value: 'import',
                  label: 'Import sheets',
                  page: (
                    <div className="grid max-w-3xl grid-cols-1 gap-3">
                      <OperatorImport onChanged={reload} />
                      <ListImport />
                      <CommissionImport onChanged={reload} />
                    </div>
                  ),
                },
                {
                  value: 'settings',
                  label: 'Settings',
                  page: (
                    <div className="grid max-w-3xl grid-cols-1 gap-3">
                      <SettingsForm saved={now.settings} onChanged={reload} />
                      <LastCalls />
                    </div>
                  ),
                },
              ]}
            />
          </>
        )}
      </Loaded>
    </div>
  );
}
