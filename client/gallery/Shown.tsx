import type { ReactNode } from 'react';

/** One piece in both themes: beside each other where there is room, else in the page's own. */
export function Shown({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section aria-label={title} className="grid grid-cols-1 gap-2">
      <h2 className="font-semibold text-xl">{title}</h2>
      <div className="grid gap-4 side:grid-cols-2">
        <div className="grid grid-cols-1 content-start gap-4 side:hidden">{children}</div>
        {(['light', 'dark'] as const).map((theme) => (
          <div
            key={theme}
            data-theme={theme}
            className="hidden grid-cols-1 content-start gap-4 rounded-card border border-line bg-page p-5 side:grid"
          >
            {children}
          </div>
        ))}
      </div>
    </section>
  );
}
