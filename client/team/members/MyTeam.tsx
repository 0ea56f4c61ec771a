/*
 * Shows one level of the team as a searchable list of cards and opens the dialogs for acting on a
 * member. The level is the path held in team: at the top it is empty and the members are the
 * viewer's own, further down the list is mostly for viewing. A card reports a deed, which either
 * extends the path or sets the chosen member, and from that the matching dialog is drawn. Dialogs
 * report changes by reloading the list. A list of exactly LISTED rows is taken as cut short and
 * gets a hint to search.
 */
import { ChevronRight, UserPlus } from 'lucide-react';
import { Fragment, useState } from 'react';
import type { TeamMember } from '../../../contract/team.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { useTyped } from '../../kit/useTyped.ts';
import { EditMemberDialog, MemberStatusDialog, NewPasswordDialog } from './dialogs.tsx';
import { nameOf, TypeName } from './looks.tsx';
import { type Deed, MemberCard } from './MemberCard.tsx';
import { SendMoney } from './SendMoney.tsx';
import { LISTED, type Team } from './useTeam.ts';

/**
 * With onCreate false, the empty list offers neither the button nor the words about creating a
 * user.
 */
export function MyTeam({ team, onCreate }: { team: Team; onCreate: false | (() => void) }) {
  const { list, path, searched } = team;
  // Two texts are kept apart: typed is what stands in the field, searched is what the list was
  // asked for. They meet on submit.
  const [typed, type] = useTyped(searched, () => team.search(''));
  // Holds the row as it was when clicked; undefined means that no dialog is open.
  const [chosen, choose] = useState<{ deed: Deed; member: TeamMember }>();
  // Kept here and not in SendMoney, so closing that dialog doesn't lose the sum. It is one sum for
  // the whole list, and SendMoney empties it after a transfer.
  const [amount, setAmount] = useState('');
  const top = path.length === 0;

  // Viewing users adds the member to the path, with his name for the trail of chips. The other
  // deeds leave the level as it is and open a dialog over it.
  const start = (deed: Deed, member: TeamMember) =>
    deed === 'users'
      ? team.goTo([...path, { id: member.id, name: nameOf(member) }])
      : choose({ deed, member });

  // As the list has him now: after a transfer without an answer, his wallet shows how it ended.
  const member = list.data?.find(({ id }) => id === chosen?.member.id) ?? chosen?.member;
  // What the four dialogs share. If a reload no longer lists the member, the clicked row stands
  // in, so the dialog stays open. Closing clears the choice, which makes member and dialog
  // undefined and removes it.
  const dialog = member && { member, onChange: team.reload, onClose: () => choose(undefined) };

  // An empty list has two meanings: a search without a match, or a level without users. Only the
  // second can offer to create one, and its button only at the top level.
  const nobody = searched ? (
    <EmptyState icon="🔎" title={`No user matches “${searched}”.`} />
  ) : (
    <EmptyState
      icon="👥"
      title={`No users yet.${onCreate ? ' Use “Create user” to add your first one.' : ''}`}
      action={
        top &&
        onCreate && (
          <Button icon={UserPlus} onClick={onCreate}>
            Create user
          </Button>
        )
      }
    />
  );

  return (
    <>
      {top ? <Types team={team} /> : <Path team={team} />}
      <form
        className="flex gap-2"
        onSubmit={(event) => {
          event.preventDefault();
          team.search(typed.trim());
        }}
      >
        <SearchField
          placeholder="Search name, mobile or username"
          value={typed}
          onChange={type}
          className="min-w-0 flex-1"
        />
        <Button type="submit" kind="plain">
          Search
        </Button>
      </form>
      <Loaded of={list}>
        {(rows) =>
          rows.length === 0 ? (
            nobody
          ) : (
            <div className="grid grid-cols-[repeat(auto-fill,minmax(min(100%,330px),1fr))] gap-3">
              {rows.map((row) => (
                <MemberCard key={row.id} member={row} direct={top} onChoose={(deed) => start(deed, row)} />
              ))}
            </div>
          )
        }
      </Loaded>
      {list.data?.length === LISTED && (
        <p className="text-center text-sm text-soft">
          Only the newest {LISTED} are shown. Search to find the others.
        </p>
      )}
      {dialog && chosen?.deed === 'transfer' && (
        <SendMoney {...dialog} amount={amount} setAmount={setAmount} />
      )}
      {dialog && chosen?.deed === 'edit' && <EditMemberDialog {...dialog} />}
      {dialog && chosen?.deed === 'password' && <NewPasswordDialog {...dialog} />}
      {dialog && chosen?.deed === 'status' && <MemberStatusDialog {...dialog} />}
    </>
  );
}

/**
 * Empty until the summary has arrived; the minimum height holds the line, so the list below
 * doesn't jump for one row of badges.
 */
const Types = ({ team }: { team: Team }) => (
  <p className="flex min-h-6 flex-wrap gap-1.5">
    {team.summary.data?.by_type.map(({ usertype, users }) => (
      <Badge key={usertype}>
        <TypeName usertype={usertype} /> <b className="text-ink">{users}</b>
      </Badge>
    ))}
  </p>
);

/**
 * The chip at position n goes back to the first n steps. With a path of A and B, 'My team' goes to
 * an empty path, A to [A], and B is the selected one. The 0 of 'My team' is only a key and must
 * not equal a member's id.
 */
const Path = ({ team: { path, goTo } }: { team: Team }) => (
  <div>
    <Chips label="Levels above" many>
      {[{ id: 0, name: 'My team' }, ...path].map(({ id, name }, at) => (
        <Fragment key={id}>
          {at > 0 && <ChevronRight aria-hidden className="-mx-1 size-4 shrink-0 self-center text-faint" />}
          <Chip selected={at === path.length} onClick={() => goTo(path.slice(0, at))}>
            {name}
          </Chip>
        </Fragment>
      ))}
    </Chips>
    <p className="text-sm text-soft">
      View only. Money, rates and passwords are changed by the user who created them.
    </p>
  </div>
);
