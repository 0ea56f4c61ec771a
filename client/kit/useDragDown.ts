/*
 * Handlers for the head of a dialog: a press notes where the pull began, moves shift the dialog by
 * that distance, and the release puts it back and may close it. The pull is kept in a ref, so
 * moving draws nothing anew.
 */
import { type PointerEvent, useRef } from 'react';

const FAR = 90;

/** Lets a finger pull a sheet down by its head. */
export function useDragDown(onClose: () => void) {
  const drag = useRef<{ from: number; sheet: HTMLElement }>(undefined);

  const end = (event: PointerEvent) => {
    if (!drag.current) return;
    const { from, sheet } = drag.current;
    drag.current = undefined;
    sheet.style.removeProperty('translate');
    sheet.style.removeProperty('transition');
    // Pressed at 200, a release at 290 leaves it open and one at 291 closes it.
    if (event.type === 'pointerup' && event.clientY - from > FAR) onClose();
  };

  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      const sheet = event.currentTarget.closest<HTMLElement>('[role=dialog]');
      if (!sheet || event.pointerType === 'mouse' || (event.target as Element).closest('button, a')) return;
      drag.current = { from: event.clientY, sheet };
      event.currentTarget.setPointerCapture(event.pointerId);
    },
    onPointerMove(event: PointerEvent) {
      if (!drag.current) return;
      const { from, sheet } = drag.current;
      sheet.style.transition = 'none';
      sheet.style.translate = `0 ${Math.max(0, event.clientY - from)}px`;
    },
    onPointerUp: end,
    onPointerCancel: end,
  };
}
