import { useEffect } from 'react';

/** The forms on the page that hold edits. */
const unsaved = new Set<symbol>();

/** Asks before edits are lost. For what leaves a form without a link: a tab, another choice, signing out. */
export const mayLeave = () =>
  unsaved.size === 0 || window.confirm('You have unsaved changes. Leave without saving?');

function onLink(event: MouseEvent) {
  const link = (event.target as Element).closest<HTMLAnchorElement>('a[href^="#/"]');
  if (!link || link.target || link.href === location.href) return;
  if (event.ctrlKey || event.metaKey || event.shiftKey || mayLeave()) return;
  event.preventDefault();
  event.stopPropagation();
}

function onWayBack(event: NavigateEvent) {
  const leaves = event.navigationType === 'traverse' && event.cancelable && !event.defaultPrevented;
  if (leaves && !mayLeave()) event.preventDefault();
}

const onUnload = (event: Event) => event.preventDefault();

function guard(listen: 'addEventListener' | 'removeEventListener') {
  document[listen]('click', onLink as EventListener, true);
  window[listen]('beforeunload', onUnload);
  globalThis.navigation?.[listen]('navigate', onWayBack as EventListener);
}

/**
 * While a form holds edits, a link, the way back and a reload ask first. A form in a dialog asks what this gives
 * before it closes.
 */
export function useUnsaved(edited: boolean) {
  useEffect(() => {
    if (!edited) return;
    const form = Symbol();
    unsaved.add(form);
    guard('addEventListener');
    return () => {
      unsaved.delete(form);
      if (unsaved.size === 0) guard('removeEventListener');
    };
  }, [edited]);
  return () => !edited || window.confirm('You have unsaved changes. Close without saving?');
}
