import { Hourglass } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { useAuth } from './frame/session.tsx';
import { buttonLook } from './kit/Button.tsx';
import { EmptyState } from './kit/EmptyState.tsx';

interface Props {
  title: string;
  /** What people can do until then, and where. */
  meanwhile?: string;
  help?: readonly [to: string, label: string];
}

/** Stands where a screen will be, says so, and leads on. */
export function PlaceholderPage({ title, meanwhile, help }: Props) {
  const { user } = useAuth();
  const inOffice = useLocation().pathname.startsWith('/admin');
  const home = inOffice ? '/admin' : user ? '/user' : '/';
  // An employee has no dashboard; the menu beside this leads on.
  const hasHome = !inOffice || user?.usertype === 'mainadmin';
  return (
    <EmptyState
      icon={Hourglass}
      title={title}
      text={`Coming soon: we are still building this page. ${meanwhile ?? 'Everything else works as usual.'}`}
      action={
        <div className="grid w-[min(16rem,64vw)] gap-2.5">
          {help && (
            <Link to={help[0]} className={buttonLook()}>
              {help[1]}
            </Link>
          )}
          {hasHome && (
            <Link to={home} className={buttonLook({ kind: help ? 'plain' : 'main' })}>
              Back to {inOffice ? 'the dashboard' : 'Home'}
            </Link>
          )}
        </div>
      }
    />
  );
}
