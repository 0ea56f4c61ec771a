import { type ReactNode, useRef } from 'react';
import { useInView } from '../../kit/useInView.ts';

interface Props {
  title: ReactNode;
  /** At the right of the title. */
  note?: ReactNode;
  children: ReactNode;
}

/** One part of the catalogue under its heading. */
export const Shelf = ({ title, note, children }: Props) => (
  <section className="grid grid-cols-1 gap-2">
    <header className="flex flex-wrap items-baseline justify-between gap-x-3">
      <h2 className="font-semibold text-lg">{title}</h2>
      <span className="text-dense text-soft">{note}</span>
    </header>
    {children}
  </section>
);

/** The same, fading in when it comes into view. */
export function RevealSection(props: Props) {
  const box = useRef<HTMLDivElement>(null);
  const seen = useInView(box, 0.06);
  return (
    <div ref={box} className={`transition duration-250 ${seen ? '' : 'motion-safe:opacity-0'}`}>
      <Shelf {...props} />
    </div>
  );
}
