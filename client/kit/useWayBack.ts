import { type RefObject, useEffect, useInsertionEffect } from 'react';
import { isPhone } from './focusFirstField.ts';

/** Of each dialog, where the focus was before it, newest first. */
const ways = new Map<RefObject<HTMLElement | null>, Element[]>();

/** For the moment in which one dialog takes another's place: where the focus goes back to from the first one. */
let returning: Element | undefined;

const wayInto = (dialog: Element) => [...ways].find(([popup]) => popup.current === dialog)?.[1];

/**
 * Where a dialog leaves the keyboard's focus: where it was, or, when that went away with another dialog, where it was
 * before that one. The dialog itself looks only once something in it has taken the focus.
 */
export function useWayBack(popup: RefObject<HTMLElement | null>, open = true) {
  useInsertionEffect(() => {
    const focused = returning ?? document.activeElement;
    if (!open || !focused) return;
    const dialog = focused.closest('[role=dialog]');
    ways.set(popup, [focused, ...((dialog && wayInto(dialog)) ?? [])]);
  }, [popup, open]);
  useEffect(() => () => void ways.delete(popup), [popup]);
  /** Unless the next dialog has the focus already. */
  const isLeaving = () => {
    const focused = document.activeElement;
    return focused === document.body || popup.current?.contains(focused);
  };
  return () => {
    if (!isLeaving()) return false;
    const back = ways.get(popup)?.find((place) => place.isConnected && place !== document.body);
    returning = back;
    queueMicrotask(() => {
      returning = undefined;
    });
    // There its keyboard would cover what the person has come back to.
    const place = back && isPhone() && back.matches('input, textarea') ? back.closest('[role=dialog]') : back;
    if (place instanceof HTMLElement) return place;
    // The row that was decided on has gone, say: below the menu the next one is near.
    queueMicrotask(() => isLeaving() && document.getElementById('content')?.focus({ preventScroll: true }));
    return false;
  };
}
