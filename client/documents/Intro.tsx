import type { ReactNode } from 'react';

/** What a page of this room is about, under the frame's title. */
export function Intro({ title, text, children }: { title: string; text: string; children?: ReactNode }) {
  return (
    <header>
      <h2 className="font-semibold text-2xl">{title}</h2>
      {text && <p className="mt-1 max-w-2xl whitespace-pre-line text-soft">{text}</p>}
      {children}
    </header>
  );
}
