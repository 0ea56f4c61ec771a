import type { ReactNode } from 'react';
import { StoreLogo } from '../StoreLogo.tsx';

interface Props {
  store: { name: string; image?: string };
  note?: ReactNode;
  /** Beside the name. */
  tag?: ReactNode;
}

/** A store in a row of the office. A phone has no room for its picture. */
export const StoreName = ({ store, note, tag }: Props) => (
  <span className="flex min-w-0 items-center gap-3 whitespace-normal py-1">
    <span className="hidden wide:contents">
      <StoreLogo store={store} size={40} />
    </span>
    <span className="min-w-0">
      <b className="font-semibold">{store.name}</b> {tag}
      <span className="block font-normal text-faint text-sm">{note}</span>
    </span>
  </span>
);
