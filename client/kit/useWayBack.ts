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
  return () => {
    const focused = document.activeElement;
    // The next dialog may have it already.
    if (focused !== document.body && !popup.current?.contains(focused)) return false;
    const back = way.current.find((place) => place.isConnected && place !== document.body);
    // There its keyboard would cover what the person has come back to.
    const place = back && isPhone() && back.matches('input, textarea') ? back.closest('[role=dialog]') : back;
    return place instanceof HTMLElement ? place : !isPhone();
  };
}
