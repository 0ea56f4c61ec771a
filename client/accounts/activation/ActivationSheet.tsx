import { useEffect, useRef, useState } from 'react';
import { useAuth } from '../../frame/session.tsx';
import { overlay } from '../../kit/page.tsx';

const MissingSheet = overlay(() => import('./MissingSheet.tsx'));

/** Tells a member who tries to pay what his account still lacks. Anybody may raise `kavro:activate`. */
export function ActivationSheet() {
  const { user, refresh } = useAuth();
  const [open, setOpen] = useState(false);
  const told = useRef(false);

  useEffect(() => {
    const show = () => {
      told.current = true;
      setOpen(true);
      // The office may have approved him since he signed in.
      void refresh();
    };
    // Looking around asks the service again and again: once for each page is enough.
    const showOnce = () => told.current || show();
    const leave = () => {
      told.current = false;
      setOpen(false);
    };
    window.addEventListener('kavro:activate', show);
    window.addEventListener('kavro:kyc', showOnce);
    window.addEventListener('kavro:page', leave);
    return () => {
      window.removeEventListener('kavro:activate', show);
      window.removeEventListener('kavro:kyc', showOnce);
      window.removeEventListener('kavro:page', leave);
    };
  }, [refresh]);

  if (!open || !user) return null;
  return <MissingSheet user={user} onClose={() => setOpen(false)} />;
}
