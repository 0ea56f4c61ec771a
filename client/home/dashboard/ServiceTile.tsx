/*
 * Draws one menu entry as a tile: its icon in its own colour above its name. The whole tile is the
 * link, and `select-none` keeps a press from marking the name.
 */
import { Link } from 'react-router';
import { CLASS } from '../../frame/classes.ts';
import { cx } from '../../kit/cx.ts';
import { IconTile } from '../../kit/Icon.tsx';
import type { MenuEntry } from '../../menu.ts';

export const ServiceTile = ({ m }: { m: MenuEntry }) => (
  <Link
    to={m.to}
    className={cx(
      CLASS.tile,
      'flex select-none flex-col items-center gap-1.5 rounded-field py-2.5 text-center font-medium text-xs tracking-[-0.01em] transition-colors hover:bg-sunk',
    )}
  >
    <IconTile icon={m.i} color={m.c} size={48} />
    <span className="w-full text-balance">{m.n}</span>
  </Link>
);
