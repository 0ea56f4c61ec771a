import { callApi } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { isAwaited } from '../../kit/loads.ts';
import { personName } from '../../kit/people.ts';
import { SelectField } from '../../kit/SelectField.tsx';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { useLoad } from '../../kit/useLoad.ts';

type Member = { username: string; owner_name: string };

/** Whose recharges are listed. Nothing for those without a team. */
export function MemberChoice(choice: { value: string; onChange: (member: string) => void }) {
  const usertype = useAuth().user?.usertype;
  const leads = usertype !== 'retailer' && usertype !== 'mainadmin';
  const team = useLoad(
    async () => (leads ? callApi<Member[]>('recharge', 'team_members', { _quiet: true }) : []),
    [leads],
  );
  // A partner has no team as a rule.
  if (leads && usertype !== 'apipartner' && isAwaited(team))
    return <Skeleton className="h-12 wide:h-18.5 wide:max-w-sm" />;
  const members = team.data;
  if (!members?.length) return null;
  const options = [
    { value: '', label: 'My own' },
    ...(usertype === 'wluser' ? [{ value: '*', label: 'All users of my site' }] : []),
    ...members.map(({ username, owner_name }) => ({
      value: username,
      label: `${username} - ${personName(owner_name)}`,
    })),
  ];
  // On a phone the label stands beside the choice, where it takes no line from the records.
  return (
    <SelectField
      {...choice}
      label="Whose history"
      options={options}
      className="max-wide:flex max-wide:items-center max-wide:gap-2 max-wide:*:[label]:m-0 max-wide:*:[label]:shrink-0 max-wide:*:[span]:min-w-0 max-wide:*:[span]:flex-1 wide:max-w-sm"
    />
  );
}
