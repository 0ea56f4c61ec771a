/** Lets the keyboard pass the menu. Not a real link: the address's hash holds the route. */
export const SkipLink = () => (
  <button
    type="button"
    onClick={() => document.getElementById('content')?.focus()}
    className="sr-only rounded-field bg-brand font-semibold text-on-brand focus:not-sr-only focus:fixed focus:top-3 focus:left-3 focus:z-menu focus:min-h-11 focus:px-4"
  >
    Skip to the page
  </button>
);
