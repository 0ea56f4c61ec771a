/*
 * Checks who may enter the administration and draws the shell around its pages. The session
 * decides first: while it loads a block is shown, a visitor without one goes to the login, and a
 * user who is neither main admin nor staff goes to the member area. For the rest, the nav built
 * from the user's rights feeds the search box, the start page of staff and the hint on the refusal
 * card. The routed page then appears in the Outlet, if mayOpen agrees.
 */
import { Lock, LogOut } from 'lucide-react';
import { Navigate, Outlet, useLocation } from 'react-router';
import { usePageName } from '../frame/brand.ts';
import { useAuth } from '../frame/session.tsx';
import { Card } from '../kit/Card.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { IconButton } from '../kit/IconButton.tsx';
import { personName } from '../kit/people.ts';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { mayLeave } from '../kit/useUnsaved.ts';
import { AdminSearchBox } from './AdminSearchBox.tsx';
import { AdminSectionTabs } from './AdminSectionTabs.tsx';
import { AdminSidebar } from './AdminSidebar.tsx';
import { adminNavFor, adminTitle, mayOpen } from './adminNav.ts';
import { Doubts } from './Doubts.tsx';
import { SkipLink } from './SkipLink.tsx';

/** The frame of every page of the administration, and its door. */
export default function AdminLayout() {
  const { user, loading, signOut: leave } = useAuth();
  const { pathname } = useLocation();
  // Stands above the early returns, as hooks must run in the same order at every render.
  usePageName(adminTitle(pathname));
  // Comes before the test for a user: until loading has ended, a missing user does not yet mean
  // signed out, and the next line would send the person to the login.
  if (loading) return <LoadingBlock />;
  // Only the path is handed on in `from`, without the query. `replace` keeps the refused address
  // out of the history, so Back does not run into this redirect again.
  if (!user) return <Navigate to="/admin-login" replace state={{ from: pathname }} />;
  const staff = user.usertype === 'staff';
  if (user.usertype !== 'mainadmin' && !staff) return <Navigate to="/user" replace />;

  // The session ends only if mayLeave agrees; both the header button and the sidebar use this one
  // function.
  const signOut = () => mayLeave() && leave();
  const items = adminNavFor(user).flatMap((group) => group.items);
  // Undefined when the user's rights open no page at all.
  const first = items[0];
  // Staff start at the first page they have, with "/admin/" treated like "/admin". Without any
  // page they stay here and get the card with the hint to ask the administrator.
  if (staff && first && pathname.replace(/\/$/, '') === '/admin') return <Navigate to={first.to} replace />;
  // The key on main remounts the page when the path changes, which drops its local state; a change
  // of the query alone keeps it. Doubts sits outside main, so it stays mounted across pages:
  // isSure can put its question only through the setter that Doubts registers on mounting.
  return (
    <div className="min-h-dvh bg-page side:flex print:block">
      <SkipLink />
      <AdminSidebar user={user} signOut={signOut} />
      <div className="w-full min-w-0 max-w-[1264px] px-4 pt-[env(safe-area-inset-top)] pb-12 side:px-8 print:p-0">
        <header className="flex flex-wrap items-center gap-x-4 py-1 side:py-6">
          <div className="min-w-0 flex-1 py-1 side:contents">
            <h1 className="font-semibold text-xl side:text-2xl">{adminTitle(pathname)}</h1>
            <p className="text-soft text-xs side:order-last side:ml-auto side:text-dense print:hidden">
              {personName(user.owner_name)} ({staff ? 'staff' : 'admin'})
            </p>
          </div>
          <IconButton
            icon={LogOut}
            label="Logout"
            onClick={signOut}
            className="-mx-3 side:hidden print:hidden"
          />
          {items.some((item) => item.to === '/admin/search') && (
            <div className="flex w-full justify-end side:ml-auto side:w-auto side:flex-1 print:hidden">
              <AdminSearchBox />
            </div>
          )}
        </header>
        <AdminSectionTabs user={user} path={pathname} />
        <main key={pathname} id="content" tabIndex={-1} className="outline-none">
          {mayOpen(user, pathname) ? (
            <Outlet />
          ) : (
            <Card>
              <EmptyState
                icon={Lock}
                title="You do not have permission to open this page."
                text={
                  !first && 'Your account opens no page yet. Ask the administrator for the rights you need.'
                }
              />
            </Card>
          )}
        </main>
        <Doubts />
      </div>
    </div>
  );
}
