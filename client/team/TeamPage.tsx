/*
 * Brings together a member's team, the form for a new user and the team reports under one heading.
 * The open tab comes from the address, while the team and the unfinished form are held here, above
 * the tabs, so changing tabs does not lose them. After a user is created, the page returns to the
 * team list with a message.
 */
import { Users } from 'lucide-react';
import { useState } from 'react';
import { useAuth } from '../frame/session.tsx';
import { formatCount, formatMoney } from '../kit/format.ts';
import { SuccessBox } from '../kit/MessageBox.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { createsUsers } from '../menu.ts';
import { Hero } from './Hero.tsx';
import { CreateUserForm, useNewMember } from './members/CreateUserForm.tsx';
import { MyTeam } from './members/MyTeam.tsx';
import { TeamReports } from './members/TeamReports.tsx';
import { useTeam } from './members/useTeam.ts';

const TABS = [
  { value: 'team', label: 'My team' },
  { value: 'create', label: 'Create user' },
  { value: 'reports', label: 'Reports' },
];
/**
 * Used when the address names no tab, and also when it names one that can't be shown.
 */
const USUAL = { tab: 'team' };

export default function Team() {
  const [asked, change] = useAddress(USUAL);
  const mayCreate = createsUsers(useAuth().user ?? {});
  const tabs = TABS.filter(({ value }) => value !== 'create' || mayCreate);
  // The address can ask for any text. "create" from someone who may not create users finds no tab
  // and falls back to "team".
  const tab = tabs.some(({ value }) => value === asked.tab) ? asked.tab : USUAL.tab;
  const team = useTeam();
  const newMember = useNewMember();
  const [created, setCreated] = useState('');
  // The figures show "…" as long as this is missing. A real zero still appears as 0, since the
  // test is for the summary and not for the number.
  const summary = team.summary.data;

  // Drops the message about the last created user, so that it does not come back on a later visit
  // to the team tab.
  function open(tab: string) {
    setCreated('');
    change({ tab }, { aside: true });
    // Whoever got no answer to a new user looks here whether he was created.
    if (tab === 'team') team.reload();
  }

  function showNewUser(username: string) {
    // Must come before the message is set, because open clears it; the other way round the message
    // would be lost. It also reloads the team.
    open('team');
    setCreated(`${username} is created. Login ID, password and PIN go to the user by SMS.`);
    team.goTo([]);
    scrollTo(0, 0);
  }

  return (
    <div className="grid grid-cols-1 gap-3">
      <Hero
        icon={Users}
        color="#4338ca"
        title="My team"
        counts={[
          ['Users', summary ? formatCount(summary.direct) : '…'],
          ['Their wallets', summary ? formatMoney(summary.balance) : '…'],
          ['Levels', summary?.by_type.length ?? '…'],
        ]}
      >
        Create users, send them money, set their rates and watch how your team is doing.
      </Hero>
      <Tabs label="Team" tabs={tabs} value={tab} onChange={open}>
        <div className="grid grid-cols-1 gap-3">
          {tab === 'team' && <SuccessBox msg={created} />}
          {tab === 'team' && <MyTeam team={team} onCreate={mayCreate && (() => open('create'))} />}
          {tab === 'create' && <CreateUserForm draft={newMember} onCreated={showNewUser} />}
          {tab === 'reports' && <TeamReports />}
        </div>
      </Tabs>
    </div>
  );
}
