/**
 * Class names by which the frame recognises things on the page, whoever drew them. The pieces of the kit carry
 * them; a screen that draws such a thing by itself must too.
 */
export const CLASS = {
  /** Full-screen layers while the person waits: leaving for another page, a call, a screen's own leaving layer. */
  go: 'kv-go',
  busy: 'kv-api',
  ownGo: 'ns-go',
  /** A panel that watches an open payment. */
  paymentWatch: 'paw',
  /** A sale's end, and the wait for it: whoever is signed out by another phone still reads it. */
  saleEnd: 'kv-end',
  /** The app lock hides it and keeps what it holds, such as a sale's result or a form that sends its person to the camera. */
  keptWhileLocked: 'kv-kept',
  /** The box of a dialog: pulling inside it does not refresh the app. */
  modal: 'modal',

  /** Backdrops that close what lies over them when they are clicked; the phone's back button clicks the top one. */
  sheetBackdrop: 'sheet-bg',
  overlay: 'overlay',
  /** A button that leads to the step before on the same page: the way back presses it. */
  stepBack: 'step-back',

  /** Areas that scroll by themselves. */
  plans: 'plans',
  tableWrap: 'table-wrap',
  /** The boxes of a one-time code. */
  codeBoxes: 'au-otp',
  /** Text that everybody may select and copy. */
  selectable: 'selectable',

  /** Controls that answer a tap with a ripple. */
  button: 'btn',
  signInButton: 'au-btn',
  tile: 'tile',
  operator: 'op',
  plan: 'plan',
  landingService: 'l-svc',
  /** Holders whose buttons (tabs) or links (bottom bar, `item` in the side menu) ripple too. */
  tabs: 'tabs',
  bottomBar: 'bottom',
  sideMenu: 'side',
  sideItem: 'item',

  /** Set by the frame on the page root. What only a browser needs hides in the app: `[.app-mode_&]:hidden`. */
  allowCopy: 'allow-copy',
  installedApp: 'app-mode',
  /** Set by the frame on the body while somebody types. Bars make room for the keyboard: `[.kb-open_&]:hidden`. */
  keyboardOpen: 'kb-open',
  ripple: 'rip',
} as const;

export const anyOf = (...names: string[]) => names.map((name) => `.${name}`).join(', ');

export const BACKDROPS = anyOf(CLASS.sheetBackdrop, CLASS.overlay);

export const RIPPLING = [
  anyOf(CLASS.button, CLASS.signInButton, CLASS.tile, CLASS.operator, CLASS.plan, CLASS.landingService),
  `.${CLASS.tabs} button`,
  `.${CLASS.bottomBar} a`,
  `.${CLASS.sideMenu} a.${CLASS.sideItem}`,
].join(', ');
