import { CLASS } from '../frame/classes.ts';

const TAPS_TWICE_WITHIN = 400;

const appear = (cover: HTMLElement | null) =>
  void cover?.animate({ visibility: ['visible', 'visible'] }, TAPS_TWICE_WITHIN);

/**
 * Many people tap everything twice. The second tap would press a key of the dialog that the first one has opened, or close
 * it again. Put after a dialog's box, this covers it while it is new. Typing and the way back work from the start.
 */
export const SecondTap = () => (
  <div
    ref={appear}
    aria-hidden
    className={`${CLASS.modal} invisible fixed inset-0 z-110`}
    // The dialog's field keeps the keyboard: the app leaves it at any press beside it, and the browser at the mouse's.
    onPointerDown={(event) => event.stopPropagation()}
    onMouseDown={(event) => event.preventDefault()}
  />
);
