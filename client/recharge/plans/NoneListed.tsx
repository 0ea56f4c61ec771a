import type { ReactNode } from 'react';
import { ErrorBox } from '../../kit/MessageBox.tsx';

interface Props {
  tab: 'offers' | 'plans';
  why: string;
  /** The button that asks again. */
  children: ReactNode;
}

/** Every number has plans, so without them something is wrong. Hardly any has an offer. */
export const NoneListed = ({ tab, why, children }: Props) => (
  <div className="grid gap-3">
    {tab === 'plans' ? (
      <ErrorBox msg={why} />
    ) : (
      <p className="py-4 text-center text-soft">{why || 'Nothing to show.'}</p>
    )}
    {children}
  </div>
);
