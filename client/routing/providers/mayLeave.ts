/** Asks before what somebody has typed is lost. */
export const mayLeave = (changes: number): boolean =>
  changes === 0 || window.confirm('You have unsaved changes. Close without saving?');
