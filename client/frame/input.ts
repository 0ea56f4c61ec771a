/*
 * Listens on the document as a whole instead of on single fields, so that what is drawn later is
 * covered too. Fields are prepared as they enter the page, copying and long presses are judged
 * when they happen, and a class on the body follows the focus to make room for the keyboard.
 * installInputBehaviour needs document.body to exist and is meant for one call, as nothing is ever
 * taken off again. tapRipple stands apart and works on the pointer event that its caller passes
 * in.
 */
import { CLASS, RIPPLING } from './classes.ts';
import { scrollBehavior } from './motion.ts';
import { isInstalledApp } from './native.ts';

// Fields behave as in a phone app: no guesses of the browser, no menus on long presses, a keyboard that goes away.

const NO_TEXT = [
  'checkbox',
  'radio',
  'button',
  'submit',
  'reset',
  'file',
  'hidden',
  'range',
  'color',
  'image',
];
const OWN_AUTOFILL = ['username', 'current-password', 'new-password', 'one-time-code'];
const FIELDS = 'input, textarea, select';
const EDITABLE = '[contenteditable=true]';

type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

const elementOf = (target: EventTarget | null) => (target instanceof Element ? target : null);

const isField = (element: Element | null): element is Field =>
  !!element?.matches(FIELDS) && !NO_TEXT.includes((element as Field).type);

/**
 * A select is a field but not a text field: leaveField does not blur it, and its focus alone does
 * not hold the keyboard class.
 */
const isTextField = (element: Element | null) => isField(element) && !element.matches('select');

let named = 0;

/** Keeps the browser from offering or correcting what is typed, except where its help is wanted. */
function applyInputHygiene(element: Element) {
  if (!isField(element)) return;
  const autofill = element.getAttribute('autocomplete')?.trim() ?? '';
  // Leaves before a name is given, so such a field stays just as it was written.
  if (OWN_AUTOFILL.includes(autofill)) return;
  if (autofill !== 'off') element.setAttribute('autocomplete', 'off');
  // The counter keeps fields apart that are named within the same millisecond.
  if (!element.name) element.name = `f${Date.now().toString(36)}${(named++).toString(36)}`;
  const type = element.getAttribute('type') ?? 'text';
  if (
    element.matches('input') &&
    (type === 'text' || type === 'search') &&
    !element.hasAttribute('autocorrect')
  ) {
    element.setAttribute('autocorrect', 'off');
  }
}

function treatFields() {
  for (const field of document.querySelectorAll(FIELDS)) applyInputHygiene(field);
  let added: Element[] = [];
  new MutationObserver((changes) => {
    const before = added.length;
    for (const { addedNodes } of changes) {
      for (const node of addedNodes) if (node instanceof Element) added.push(node);
    }
    // Only the change that finds the list empty asks for a frame; later ones just add to the batch
    // that is already waiting.
    if (before > 0 || added.length === 0) return;
    requestAnimationFrame(() => {
      const elements = added;
      // Without a fresh list the length would never be 0 again, and no further frame would be
      // asked for.
      added = [];
      for (const element of elements) {
        applyInputHygiene(element);
        // querySelectorAll leaves out the element itself, hence the separate call above.
        for (const field of element.querySelectorAll(FIELDS)) applyInputHygiene(field);
      }
    });
  }).observe(document.body, { childList: true, subtree: true });
}

const mayCopyAll = () => document.documentElement.classList.contains(CLASS.allowCopy);

const isFree = (target: EventTarget | null) => {
  // A selection starts in the text itself.
  const element = target instanceof Text ? target.parentElement : elementOf(target);
  return mayCopyAll() || Boolean(element?.closest(`input, textarea, ${EDITABLE}, .${CLASS.selectable}`));
};

function blockCopying() {
  for (const event of ['contextmenu', 'selectstart', 'dragstart']) {
    document.addEventListener(event, (start) => {
      if (!isFree(start.target)) start.preventDefault();
    });
  }
  document.addEventListener('copy', (copy) => {
    if (!isFree(copy.target) && !isFree(document.activeElement)) copy.preventDefault();
  });
}

/** A long press finds a link without an address, and so the browser has no menu to show. */
function guardLinks() {
  let held: { link: Element; address: string } | null = null;
  let holding: ReturnType<typeof setTimeout> | undefined;
  const restore = () => {
    clearTimeout(holding);
    // An address that was set anew during the press is kept.
    if (held && !held.link.hasAttribute('href')) held.link.setAttribute('href', held.address);
    held = null;
  };
  document.addEventListener('pointerdown', ({ target }) => {
    // A second finger first gives the earlier link its address back, as only one link is
    // remembered.
    restore();
    const link = elementOf(target)?.closest('a[href]');
    if (!link || mayCopyAll()) return;
    held = { link, address: link.getAttribute('href') ?? '' };
    holding = setTimeout(() => link.removeAttribute('href'), 350);
  });
  for (const release of ['pointerup', 'pointercancel', 'touchend', 'touchcancel']) {
    document.addEventListener(release, () => {
      clearTimeout(holding);
      const released = held;
      // The address stays away a moment longer, so that the click after a long press does not
      // follow the link. If a new press has begun by then, `held` is another object and this timer
      // leaves it alone.
      setTimeout(() => {
        if (held === released) restore();
      }, 60);
    });
  }
}

function leaveField() {
  const focused = document.activeElement;
  if (isTextField(focused)) (focused as HTMLElement).blur();
}

function followKeyboard() {
  let pressed = false;
  let left = false;
  /** What had made room for the keyboard comes back, but never under a finger: its tap would hit something else. */
  const takeRoomBack = () =>
    setTimeout(() => {
      // When a tap beside the field blurs it, the first timer may still find the finger down and
      // do nothing; lifting the finger starts the one that removes the class.
      if (pressed || !left) return;
      left = false;
      // Going from one text field to the next also fires focusout, but by now the next one has the
      // focus and the class stays.
      if (!isTextField(document.activeElement)) document.body.classList.remove(CLASS.keyboardOpen);
    }, 80);
  for (const lifted of ['pointerup', 'pointercancel']) {
    document.addEventListener(lifted, () => {
      pressed = false;
      takeRoomBack();
    });
  }
  document.addEventListener('pointerdown', ({ target }) => {
    pressed = true;
    // A label counts as part of its field: its tap would otherwise drop the focus just before
    // giving it back.
    if (!elementOf(target)?.closest(`input, textarea, select, label, ${EDITABLE}`)) leaveField();
  });
  window.addEventListener('kavro:page', leaveField);
  document.addEventListener('focusin', ({ target }) => {
    const field = elementOf(target);
    if (!isField(field)) return;
    document.body.classList.add(CLASS.keyboardOpen);
    if (field.closest(`.${CLASS.codeBoxes}`)) return;
    setTimeout(() => {
      // The focus may have moved on during the wait, and only the field that still has it is
      // scrolled to.
      if (document.activeElement === field)
        field.scrollIntoView({ block: 'center', behavior: scrollBehavior() });
    }, 320);
  });
  document.addEventListener('focusout', () => {
    left = true;
    takeRoomBack();
  });
  document.addEventListener('input', ({ target }) => {
    if (!(target instanceof HTMLInputElement) || !target.hasAttribute('data-autoclose')) return;
    // maxLength is -1 where no limit is set, and without the first check any input would close the
    // field. With a limit of 6 the sixth character does.
    if (target.maxLength > 0 && target.value.length >= target.maxLength) target.blur();
  });
}

export function installInputBehaviour() {
  treatFields();
  blockCopying();
  guardLinks();
  followKeyboard();
}

/** A circle spreads from where the control was touched. */
export function tapRipple({ target, clientX, clientY }: PointerEvent) {
  const control = elementOf(target)?.closest(RIPPLING);
  if (!control || control.matches(':disabled, [aria-disabled=true]')) return;
  const { left, top, width, height } = control.getBoundingClientRect();
  // Twice the longer side lets the circle reach along the whole control even from its edge. On one
  // of 100 by 40 it is 200 wide, and a touch 30 from the left puts its own left at -70.
  const size = 2 * Math.max(width, height);
  const circle = document.createElement('span');
  circle.className = CLASS.ripple;
  circle.style.width = circle.style.height = `${size}px`;
  circle.style.left = `${clientX - left - size / 2}px`;
  circle.style.top = `${clientY - top - size / 2}px`;
  // The area cuts the circle off, so that the control itself need not hide what stands out of it.
  const area = document.createElement('span');
  area.className = 'tap-area';
  area.append(circle);
  control.append(area);
  setTimeout(() => area.remove(), 700);
  if (isInstalledApp()) navigator.vibrate?.(8);
}
