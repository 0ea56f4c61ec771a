/*
 * Shows one team member as a card with his state, contact, team size and balance, and offers the
 * actions the viewer may take on him. What is offered depends on three things: whether the member
 * is direct, his type, and who is signed in. The card changes nothing itself; a click reports a
 * Deed to the parent, which decides what opens.
 */
import { Phone } from 'lucide-react';
import type { TeamMember } from '../../../contract/team.ts';
import { useAuth } from '../../frame/session.tsx';
import { StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { callLink } from '../../kit/contact-links.ts';
import { cx } from '../../kit/cx.ts';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { holdsKeys, isBlocked, LEVELS, MemberAvatar, nameOf, ownsSite, TypeName } from './looks.tsx';

/**
 * The same names serve as button keys here and as the parent's choice of dialog. Of these, 'users'
 * opens no dialog but leads to the next level.
 */
export type Deed = 'transfer' | 'users' | 'edit' | 'password' | 'status';

interface Props {
  member: TeamMember;
  /** Money, rates and passwords belong to who created him. */
  direct: boolean;
  onChoose: (deed: Deed) => void;
}

export function MemberCard({ member, direct, onChoose }: Props) {
  const { user } = useAuth();
  const { username, usertype, mobile_no, team_size } = member;
  // Any type but retailer counts as leading. Its team size is shown even at 0, while the button to
  // view users needs at least one.
  const leads = usertype !== 'retailer';
  // Deed, words and condition, in the order of the buttons. A password reset needs a direct member
  // whose keys the viewer holds and who does not own the site. Status / level doesn't ask for
  // direct, so a site owner gets it at deeper levels too. The const assertion keeps the deeds as
  // literals that onChoose accepts. If no condition holds, the footer is empty and its
  // empty:hidden class hides it.
  const buttons = [
    ['transfer', 'Transfer', direct],
    ['users', 'View users', leads && team_size > 0],
    ['edit', 'Edit', direct],
    ['password', 'Reset password', direct && holdsKeys(user, member) && !ownsSite(usertype)],
    ['status', 'Status / level', ownsSite(user?.usertype) && LEVELS.includes(usertype)],
  ] as const;

  return (
    <article
      aria-label={nameOf(member)}
      className={cx(
        'flex flex-col gap-3 rounded-card p-4',
        isBlocked(member) ? 'bg-sunk text-soft ring-1 ring-line' : 'bg-card shadow-card',
      )}
    >
      <header className="flex items-start gap-3">
        <MemberAvatar member={member} />
        <div className="min-w-0 flex-1">
          <div className="flex items-start justify-between gap-2">
            <h3 className="wrap-anywhere font-semibold">{nameOf(member)}</h3>
            <StatusPill s={member.status} />
          </div>
          <p className="text-sm text-soft">
            @{username}
            {mobile_no && (
              <>
                {' · '}
                <a href={callLink(mobile_no)} className="reach whitespace-nowrap hover:underline">
                  <Phone aria-hidden className="mr-1 inline size-3" />
                  {mobile_no}
                </a>
              </>
            )}
          </p>
        </div>
      </header>
      <div className="flex flex-wrap items-center gap-x-3 text-dense text-soft">
        <TypeName usertype={usertype} />
        {leads && <span>{team_size} in team</span>}
        <MoneyText value={member.balance} className="ml-auto text-ink text-lg" />
      </div>
      <footer className="mt-auto flex flex-wrap gap-2 empty:hidden">
        {buttons.map(
          ([deed, words, offered]) =>
            offered && (
              <Button key={deed} kind="plain" size="small" className="grow" onClick={() => onChoose(deed)}>
                {words}
              </Button>
            ),
        )}
      </footer>
    </article>
  );
}
