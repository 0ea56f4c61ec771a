/*
 * Draws every section of the dashboard from one answer. `Today` gets it whole as `state`, the
 * others get its fields spread as props, so a field renamed in the answer must be renamed in the
 * sections that read it. The warning about the disk stands above them all and shows only while the
 * answer's flag is set.
 */
import { Loaded } from '../kit/Loaded.tsx';
import { WarningBox } from '../kit/MessageBox.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { AllSections } from './dashboard/AllSections.tsx';
import { Attention } from './dashboard/Attention.tsx';
import type { Dashboard } from './dashboard/answer.ts';
import { Network, ServicesToday } from './dashboard/Business.tsx';
import { MoneyFlow, ThisMonth } from './dashboard/Money.tsx';
import { Providers } from './dashboard/Providers.tsx';
import { Sales } from './dashboard/Sales.tsx';
import { Today } from './dashboard/Today.tsx';

/** The state of the platform on one page. */
export default function AdminDashboard() {
  // The empty list names no value whose change would load the page again; the search page, by
  // contrast, lists its text there.
  const state = useLoad(() => callAdmin<Dashboard>('dashboard', { _quiet: true }), [], 'admin_dashboard');
  return (
    <div className="@container grid grid-cols-1 gap-3">
      <Loaded of={state}>
        {(now) => (
          <>
            {now.disk_is_filling && (
              <WarningBox>
                The server's disk is nearly full. Once it is, nobody can sign in or sell. Ask whoever looks
                after the server to make room today.
              </WarningBox>
            )}
            <Today state={now} />
            <MoneyFlow {...now} />
            <Attention {...now} />
            <ServicesToday {...now} />
            <Network {...now} />
            <Sales {...now} />
            <ThisMonth {...now} />
            <Providers {...now} />
            <AllSections {...now} />
          </>
        )}
      </Loaded>
    </div>
  );
}
