/** For a form's `ref`: who has a mouse has a keyboard too, and begins to type at once. */
export function focusFirstField(form: HTMLElement | null): void {
  if (window.matchMedia('(pointer: fine)').matches)
    form?.querySelector<HTMLElement>('input:not([type=radio]), select, textarea')?.focus();
}
