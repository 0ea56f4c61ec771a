/*
 * Shows the public menu as a dialog that slides in from the right, with page links, jumps to
 * landing sections, and buttons that depend on whether the visitor is signed in. It keeps no open
 * state: it is open as long as it is mounted, and the owner takes it away when onClose is called.
 * Page links navigate and close by themselves, while section buttons hand everything to goTo.
 */
import { Dialog } from '@base-ui/react/dialog';
import { Download, X } from 'lucide-react';
import { Link } from 'react-router';
import { CLASS } from '../frame/classes.ts';
import { ANDROID_APP, clientSettings } from '../frame/settings.ts';
import { buttonLook } from '../kit/Button.tsx';
import { IconButton } from '../kit/IconButton.tsx';
import { SecondTap } from '../kit/SecondTap.tsx';
import { BrandPlate } from '../shell/BrandPlate.tsx';
import { SECTIONS, type SectionId } from './site-content.ts';

interface Props {
  signedIn: boolean;
  /**
   * Must lead to the drawer being unmounted, since the dialog is fixed to open and cannot close
   * itself.
   */
  onClose: () => void;
  /**
   * Gets the section's id. The drawer does not call onClose for these buttons, so closing it is up
   * to the owner's goTo.
   */
  goTo: (section: SectionId) => void;
}

/**
 * Shared by links and buttons. It needs text-left because browsers centre the text of a button.
 */
const row = 'flex min-h-11 items-center rounded-field px-3 text-left font-medium hover:bg-sunk';

/** The public menu on small screens. */
export default function PublicDrawer({ signedIn, onClose, goTo }: Props) {
  // Closes the menu on the click as well, because a router link changes the page without a reload
  // and would not by itself remove the drawer.
  const page = (to: string, label: string) => (
    <Link key={to} to={to} onClick={onClose} className={row}>
      {label}
    </Link>
  );
  // The dialog reports each wish to change its state, such as Escape or a press outside. Only a
  // change to closed is passed on: for true, "open ||" stops before onClose.
  return (
    <Dialog.Root open onOpenChange={(open) => open || onClose()}>
      <Dialog.Portal>
        <Dialog.Backdrop
          className={`${CLASS.sheetBackdrop} fixed inset-0 z-sheet bg-veil transition-opacity starting:opacity-0`}
        />
        <Dialog.Popup
          aria-label="Menu"
          className="fixed inset-y-0 right-0 z-sheet flex w-[min(320px,88vw)] flex-col gap-1 overflow-y-auto overscroll-contain bg-card p-4 pb-[calc(16px+env(safe-area-inset-bottom))] shadow-lift outline-none transition duration-220 starting:translate-x-full"
        >
          <div className="mb-2 flex items-center justify-between">
            <BrandPlate />
            <IconButton icon={X} label="Close menu" onClick={onClose} className="bg-sunk" />
          </div>
          <nav aria-label="Menu" className="grid">
            {page('/', 'Home')}
            {SECTIONS.map(({ id, label }) => (
              <button key={id} type="button" onClick={() => goTo(id)} className={row}>
                {label}
              </button>
            ))}
            {page('/about', 'About us')}
            {page('/contact', 'Contact page')}
            {page('/api-docs', 'API documentation')}
          </nav>
          <div className="mt-auto grid gap-2 pt-4">
            {signedIn ? (
              <Link to="/user" className={buttonLook({ full: true })}>
                Open dashboard
              </Link>
            ) : (
              <>
                <Link to="/register" className={buttonLook({ full: true })}>
                  Register free
                </Link>
                <Link to="/login" className={buttonLook({ kind: 'plain', full: true })}>
                  Login
                </Link>
              </>
            )}
            {clientSettings().android_app && (
              <a {...ANDROID_APP} className={buttonLook({ kind: 'quiet', full: true })}>
                <Download aria-hidden className="size-5" />
                Download app
              </a>
            )}
          </div>
        </Dialog.Popup>
        <SecondTap />
      </Dialog.Portal>
    </Dialog.Root>
  );
}
