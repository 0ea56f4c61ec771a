import { Megaphone } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import { Navigate, Outlet, useLocation } from 'react-router';
import type { SessionUser } from '../../contract/account.ts';
import { useAppInfo } from '../frame/brand.ts';
import { useAuth } from '../frame/session.tsx';
import { loadServiceSwitches } from '../frame/switches.ts';
import { Sheet } from '../kit/Sheet.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { useMedia } from '../kit/useMedia.ts';
import { NotificationToasts } from '../messaging/NotificationToasts.tsx';
import { useUnreadCount } from '../messaging/notifications.ts';
import { BottomBar } from './BottomBar.tsx';
import { HomeHeader } from './HomeHeader.tsx';
import { NoticeContext, noticeLine } from './notice.ts';
import { PageHeader } from './PageHeader.tsx';
import { pageTitle } from './pageTitle.ts';
import { SideMenu } from './SideMenu.tsx';
import { SkipLink } from './SkipLink.tsx';

/** The frame of every page of the member area, and its door. */
export function UserShell() {
  const { user, loading } = useAuth();
  const { pathname, search } = useLocation();
  if (loading) return <LoadingBlock />;
  if (!user) return <Navigate to="/login" replace state={{ from: pathname + search }} />;
  if (user.usertype === 'staff') return <Navigate to="/admin" replace />;
  return <Frame user={user} />;
}

function Frame({ user }: { user: SessionUser }) {
  const { signOut } = useAuth();
  const { pathname, search } = useLocation();
  const unread = useUnreadCount();
  // Drawing a menu that no phone shows would hold up the first figures there.
  const wide = useMedia('(min-width: 861px)');
  const webNote = useAppInfo()?.web_note ?? '';
  const [noticeOpen, setNoticeOpen] = useState(false);
  const notice = useMemo(() => ({ note: noticeLine(webNote), open: () => setNoticeOpen(true) }), [webNote]);
  useEffect(() => void loadServiceSwitches(), []);

  const title = pageTitle(pathname, search);
  return (
    <div className="min-h-dvh bg-page side:flex print:block">
      <SkipLink />
      {wide && <SideMenu user={user} signOut={signOut} unread={unread} />}
      <div className="mx-auto w-full min-w-0 max-w-[1120px] px-4 pb-[calc(104px+env(safe-area-inset-bottom))] side:px-8 side:pb-12 print:p-0 [.kb-open_&]:pb-4">
        {pathname === '/user' ? (
          <HomeHeader user={user} unread={unread} />
        ) : (
          <PageHeader key={title} title={title} />
        )}
        <NoticeContext value={notice}>
          <main key={pathname} id="content" tabIndex={-1} className="animate-rise outline-none">
            <Outlet />
          </main>
        </NoticeContext>
      </div>
      <NotificationToasts />
      <BottomBar />
      <Sheet
        open={noticeOpen}
        onClose={() => setNoticeOpen(false)}
        title="Notice"
        icon={<Megaphone aria-hidden className="size-5 text-brand" />}
      >
        <p className="max-h-[60dvh] overflow-y-auto whitespace-pre-line">{webNote.trim()}</p>
      </Sheet>
    </div>
  );
}
