// The icon set has no marks of other firms.

export const LinkedInMark = () => (
  <svg viewBox="0 0 24 24" aria-hidden className="size-5 fill-current">
    <path d="M3.5 9h4v12h-4zM5.5 3a2.25 2.25 0 1 1 0 4.5 2.25 2.25 0 0 1 0-4.500zM10 9h3.800v1.700c.7-1.200 2-2 3.700-2 3 0 4.500 1.900 4.500 5.200V21h-4v-6.300c0-1.700-.6-2.600-1.900-2.600-1.300 0-2.100.9-2.100 2.600V21h-4z" />
  </svg>
);

/**
 * The path draws a rounded box and, inside it, a triangle. With the even-odd rule the triangle
 * stays an opening whichever way it is drawn, so the background shows through it.
 */
export const YouTubeMark = () => (
  <svg viewBox="0 0 24 24" aria-hidden className="size-5 fill-current">
    <path
      fillRule="evenodd"
      d="M5 5h14a3 3 0 0 1 3 3v8a3 3 0 0 1-3 3H5a3 3 0 0 1-3-3V8a3 3 0 0 1 3-3zm5 3.800v6.400l5.500-3.200z"
    />
  </svg>
);
