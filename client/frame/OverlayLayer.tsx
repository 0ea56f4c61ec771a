/*
 * Covers the page with a waiting card while a call runs or the person is being taken elsewhere.
 * The state lives outside React in the overlays module, so code that is no component can change
 * it, and this layer subscribes to it. The card is drawn through a portal into the body, where no
 * parent's clipping or stacking can confine it.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { createPortal } from 'react-dom';
import { CLASS } from './classes.ts';
import './OverlayLayer.css';
import { currentOverlay, type Go, hideGoOverlay, watchOverlay } from './overlays.ts';

/**
 * A busy label is brought into the shape of Go, so both layers share this card. The moving parts
 * are hidden from screen readers, which leaves the title and the subtitle to be read out.
 */
function WaitingCard({ title, subtitle }: Go) {
  return (
    <div className="w-full max-w-80 animate-rise rounded-sheet bg-card px-6 py-8 text-center shadow-lift">
      <div className="relative mx-auto grid size-22 place-items-center" aria-hidden="true">
        <span className="absolute inset-0 animate-spin rounded-full border-3 border-brand-tint border-t-brand" />
        <span className="absolute inset-2 animate-spin rounded-full border-2 border-transparent border-b-brand [animation-direction:reverse] [animation-duration:1.4s]" />
        <img src="/brand/kavro-icon.png" alt="" className="size-12 rounded-field" />
      </div>
      <h2 className="mt-5 text-xl font-semibold text-balance">{title}</h2>
      <p className="mt-1 text-soft">{subtitle}</p>
      <div aria-hidden="true">
        <div className="mt-6 h-1 overflow-hidden rounded-full bg-brand-tint">
          <div className="bar h-full w-2/5 rounded-full bg-brand" />
        </div>
        <div className="mt-4 flex justify-center gap-1.5">
          {[0, 150, 300].map((delay) => (
            <span
              key={delay}
              className="dot size-1.5 rounded-full bg-brand"
              style={{ animationDelay: `${delay}ms` }}
            />
          ))}
        </div>
      </div>
    </div>
  );
}

/** Draws the busy and go layers above everything else, dialogs included. Mounted once. */
export function OverlayLayer() {
  // currentOverlay has to return the same object until something changes: React compares the
  // snapshots by identity, and a fresh object at each call would make it render without end.
  const { busy, go } = useSyncExternalStore(watchOverlay, currentOverlay);

  // The browser may keep the page as it was left: on the way back nobody is being taken anywhere.
  useEffect(() => {
    // A page restored from the back/forward cache keeps its state and mounts nothing again, so a
    // mount effect alone would not notice the return; pageshow is fired then too.
    window.addEventListener('pageshow', hideGoOverlay);
    return () => window.removeEventListener('pageshow', hideGoOverlay);
  }, []);

  // A go layer wins over a busy one, so a call still running behind it does not change the card.
  // Only null means not busy; an empty label would still cover the page.
  const card = go ?? (busy === null ? null : { title: busy, subtitle: 'Please do not close or go back' });
  // The status element stays in place even without a card, because screen readers announce changes
  // reliably only inside a live region that already exists.
  return createPortal(
    <div role="status" aria-live="polite">
      {card && (
        <div
          className={`${CLASS.go} ${go ? '' : CLASS.busy} fixed inset-0 z-100 grid place-items-center bg-veil p-5`}
        >
          <WaitingCard {...card} />
        </div>
      )}
    </div>,
    document.body,
  );
}
