/** Folded after two lines; a tap shows the rest. */
export const LongText = ({ children }: { children: string }) => (
  <details className="group/text min-w-0">
    <summary className="cursor-pointer list-none rounded-small">
      <span className="wrap-anywhere line-clamp-2 group-open/text:line-clamp-none">{children}</span>
    </summary>
  </details>
);
