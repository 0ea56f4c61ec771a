import { type RefObject, useEffect, useInsertionEffect, useRef } from 'react';
import { isPhone } from './focusFirstField.ts';

/** Of each dialog, where the focus was before it, newest first. */
const ways = new WeakMap<Element, Element[]>();

/**
 * Where a dialog leaves the keyboard's focus: where it was, or, when that went away with another dialog, where it was
 * before that one. The dialog itself looks only once something in it has taken the focus.
 */
export function useWayBack(popup: RefObject<HTMLElement | null>, open = true) {
  const way = useRef<Element[]>([]);
  useInsertionEffect(() => {
    const focused = document.activeElement;
    if (!open || !focused) return;
    const dialog = focused.closest('[role=dialog]');
    way.current = [focused, ...((dialog && ways.get(dialog)) ?? [])];
  }, [open]);
  useEffect(() => {
    if (popup.current) ways.set(popup.current, way.current);
  });
  /** Unless the next dialog has the focus already. */
  const isLeaving = () => {
    const focused = document.activeElement;
    return focused === document.body || popup.current?.contains(focused);
  };
  return () => {
    if (!isLeaving()) return false;
    const back = way.current.find((place) => place.isConnected && place !== document.body);
    // There its keyboard would cover what the person has come back to.
    const place = back && isPhone() && back.matches('input, textarea') ? back.closest('[role=dialog]') : back;
    if (place instanceof HTMLElement) return place;
    // The row that was decided on has gone, say: below the menu the next one is near.
    queueMicrotask(() => isLeaving() && document.getElementById('content')?.focus({ preventScroll: true }));
    return false;
  };
}
