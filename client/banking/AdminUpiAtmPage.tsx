/*
 * Shows the office side of the UPI ATM service: a small view of the newest withdrawals for staff,
 * and the full desk for everyone else. The desk loads three answers together and keeps them as one
 * value, from which the tiles, the service badge and two of the tabs are fed. Tabs that can change
 * those figures receive the desk's reload, so that the tiles above them follow. The other tabs are
 * given no data from here.
 */
import { Link } from 'react-router';
import type { ServiceSwitches } from '../../contract/services.ts';
import { callApi } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { Badge } from '../kit/Badge.tsx';
import { formatMoney } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import type { Row } from '../kit/records.ts';
import { useLoad } from '../kit/useLoad.ts';
import { PageTabs } from '../office/PageTabs.tsx';
import { Tiles } from '../office/Tiles.tsx';
import { callAdmin } from '../shell/callAdmin.ts';
import { AgentsTab } from './desk/AgentsTab.tsx';
import { FeesTab } from './desk/FeesTab.tsx';
import { LinkTab } from './desk/LinkTab.tsx';
import { LogTab } from './desk/LogTab.tsx';
import { NewestWithdrawals } from './desk/NewestWithdrawals.tsx';
import { type Agent, countAt, countWaiting } from './desk/stages.ts';
import { TopUpTab } from './desk/TopUpTab.tsx';
import { WithdrawalsTab } from './desk/WithdrawalsTab.tsx';

async function loadDesk() {
  const quiet = { _quiet: true };
  // The three calls run side by side, and the desk appears when the last has answered. If one
  // fails, the whole load fails, so the tiles are never drawn from half the data. `agents` of the
  // second answer is renamed to `outlets`, because the first already supplies the agents with
  // their stages.
  const [agents, { withdrawals, agents: outlets }, switches] = await Promise.all([
    callAdmin<Agent[]>('upiatm_pipeline', quiet),
    callAdmin<Record<'withdrawals' | 'agents', Row[]>>('upiatm_list', quiet),
    callApi<ServiceSwitches>('user', 'services', quiet),
  ]);
  // Only withdrawals with status 'Success' count as paid, so pending and failed ones stay out of
  // both sums. If 100 rows came and 90 succeeded, the tile reads '90 withdrawals (latest 100)'.
  return {
    agents,
    outlets,
    on: switches.upiatm,
    paid: withdrawals.filter(({ status }) => status === 'Success'),
  };
}

/**
 * `Number` comes before the addition because `+` would join text: 0 + '50' gives '050', while 0 +
 * Number('50') gives 50. With no rows the sum starts and ends at 0.
 */
const sumOf = (rows: Row[], key: string) => formatMoney(rows.reduce((sum, row) => sum + Number(row[key]), 0));

export default function AdminUpiAtm() {
  // The choice is made before `Desk` is mounted, so staff never set off its three calls.
  return useAuth().user?.usertype === 'staff' ? <NewestWithdrawals /> : <Desk />;
}

function Desk() {
  const desk = useLoad(loadDesk);
  return (
    <Loaded of={desk}>
      {({ agents, outlets, on, paid }) => {
        // Used twice, for the tile and for the number on the first tab. The tile shows a 0 and is
        // highlighted only above it; the tab turns 0 into undefined, so that it carries no count
        // at all.
        const waiting = countWaiting(agents);
        return (
          <div className="grid grid-cols-1 gap-2 wide:gap-3">
            <header className="flex items-center justify-between gap-3">
              <p className="text-sm text-soft wide:text-dense">
                Shopkeepers give cash against a customer's UPI payment. Work is done by Pay2New.
              </p>
              <Link to="/admin/services" title="Switch on or off in Services on/off" className="reach">
                <Badge tone={on ? 'ok' : 'bad'}>Service {on ? 'ON' : 'OFF'}</Badge>
              </Link>
            </header>
            <Tiles
              tiles={[
                ['Agents', agents.length, `${countAt(agents, 'ready', 'active')} ready to use`],
                ['KYC not finished', waiting, 'scan or approval pending', waiting > 0],
                ['Cash paid out', sumOf(paid, 'amount'), `${paid.length} withdrawals (latest 100)`],
                ['Commission paid', sumOf(paid, 'commission'), 'to shops and partners'],
              ]}
            />
            <PageTabs
              label="UPI ATM"
              tabs={[
                {
                  value: 'agents',
                  label: 'Agents & KYC',
                  count: waiting || undefined,
                  page: <AgentsTab agents={agents} reload={desk.reload} />,
                },
                {
                  value: 'withdrawals',
                  label: 'Withdrawals',
                  page: <WithdrawalsTab onChecked={desk.reload} />,
                },
                { value: 'fees', label: 'Fees & commission', page: <FeesTab /> },
                { value: 'topup', label: 'Add Money (QR)', page: <TopUpTab /> },
                {
                  value: 'link',
                  label: 'Link an id',
                  page: <LinkTab outlets={outlets} reload={desk.reload} />,
                },
                { value: 'log', label: 'Pay2New log', page: <LogTab /> },
              ]}
            />
          </div>
        );
      }}
    </Loaded>
  );
}
