import type { ReactNode } from 'react';
import { cx } from '../kit/cx.ts';

interface Props {
  eyebrow?: string;
  /** The heading, and its ending in the highlight colour. */
  title: string;
  end: string;
  children?: ReactNode;
  centred?: boolean;
}

/** What opens a section of a public page. */
export const Heading = ({ eyebrow, title, end, children, centred }: Props) => (
  <header className={cx('lp-rv max-w-160', centred && 'mx-auto text-center')}>
    {eyebrow && <p className="mb-2 font-semibold text-brand text-dense">{eyebrow}</p>}
    <h2 className="lp-title text-balance font-semibold">
      {title} <span className="text-brand">{end}</span>
    </h2>
    {children && <p className="mt-3 text-pretty text-lg text-soft">{children}</p>}
  </header>
);
