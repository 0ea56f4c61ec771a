/** Folded after two lines; a tap shows the rest. */
export const LongText = ({ children }: { children: string }) => (
  <details className="group/text min-w-0">
    <summary className="cursor-pointer list-none rounded-small">
      {/* Beside right-aligned text the dots stand outside its box. */}
      <span className="wrap-anywhere -mr-3.5 line-clamp-2 pr-3.5 group-open/text:line-clamp-none">
        {children}
      </span>
    </summary>
  </details>
);
