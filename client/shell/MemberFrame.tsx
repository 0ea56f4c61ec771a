/*
 * Builds the surroundings of each member page: side menu or bottom bar, a header, the routed page,
 * toasts and the notice sheet. The path picks the header and the title. The site's notice reaches
 * the pages through NoticeContext as a short line with a function that opens the full text, so
 * that any page can open the one sheet held here.
 */
import { useEffect, useMemo, useState } from 'react';
import { Outlet, useLocation } from 'react-router';
import type { SessionUser } from '../../contract/account.ts';
import { useAppInfo, usePageName } from '../frame/brand.ts';
import { useAuth } from '../frame/session.tsx';
import { loadServiceSwitches } from '../frame/switches.ts';
import { NotificationToasts } from '../inbox/NotificationToasts.tsx';
import { useUnreadCount } from '../inbox/notifications.ts';
import { overlay } from '../kit/page.tsx';
import { useMedia } from '../kit/useMedia.ts';
import { BottomBar } from './BottomBar.tsx';
import { HomeHeader } from './HomeHeader.tsx';
import { NoticeContext, noticeLine } from './notice.ts';
import { PageHeader } from './PageHeader.tsx';
import { pageTitle } from './pageTitle.ts';
import { SideMenu } from './SideMenu.tsx';
import { SkipLink } from './SkipLink.tsx';

/**
 * Imported dynamically, so its code stays out of this module; the sheet is first rendered when
 * somebody opens the notice.
 */
const NoticeSheet = overlay(() => import('./NoticeSheet.tsx'));

/** The frame of every page of the member area. */
export default function MemberFrame({ user }: { user: SessionUser }) {
  const { signOut } = useAuth();
  const { pathname, search } = useLocation();
  // Read once here and passed to both the side menu and the home header, so the two show the same
  // number.
  const unread = useUnreadCount();
  // Drawing a menu that no phone shows would hold up the first figures there.
  const wide = useMedia('(min-width: 861px)');
  const webNote = useAppInfo()?.web_note ?? '';
  // Has three states: undefined until the notice is first opened, with no sheet rendered; then
  // true or false, with the sheet staying mounted and told by `open` whether to show.
  const [noticeOpen, setNoticeOpen] = useState<boolean>();
  // Memoised so that the context value stays the same object until the note changes; a new one at
  // every render would redraw all its readers.
  const notice = useMemo(() => ({ note: noticeLine(webNote), open: () => setNoticeOpen(true) }), [webNote]);
  // `void` drops the promise, as an effect may return nothing but a cleanup function.
  useEffect(() => void loadServiceSwitches(), []);

  // Also the key of PageHeader: a new title mounts a new header, which plays its entrance again.
  const title = pageTitle(pathname, search);
  usePageName(pathname === '/user' ? 'Home' : title);
  return (
    <div className="min-h-dvh bg-page side:flex print:block">
      <SkipLink />
      {wide && <SideMenu user={user} signOut={signOut} unread={unread} />}
      <div className="mx-auto w-full min-w-0 max-w-[1120px] px-4 pt-[env(safe-area-inset-top)] pb-[calc(104px+env(safe-area-inset-bottom))] side:px-8 side:pb-12 print:p-0 [.kb-open_&]:pb-4">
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
      {noticeOpen !== undefined && (
        <NoticeSheet note={webNote.trim()} open={noticeOpen} onClose={() => setNoticeOpen(false)} />
      )}
    </div>
  );
}
