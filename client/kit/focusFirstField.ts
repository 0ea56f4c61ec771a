/** A field that has the focus brings up a phone's keyboard. */
export const isPhone = () => window.matchMedia('(pointer: coarse)').matches;

/** People begin to type at once; on a phone the keyboard would hide what they must read first. */
export function firstField(form: HTMLElement | null): HTMLElement | null {
  if (isPhone()) return null;
  return form?.querySelector<HTMLElement>('input:not([type=radio]), select, textarea') ?? null;
}

/** The `ref` of a form that appears in a dialog which is open already. A dialog itself does the same. */
export const focusFirstField = (form: HTMLElement | null) => firstField(form)?.focus();
