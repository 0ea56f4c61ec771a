/*
 * Lays out figures for reading only: none is chosen and choosing does nothing.
 */
import type { ReactNode } from 'react';
import { Figures } from '../../routing/Figures.tsx';

/**
 * The label also serves as the key, so no two tiles in a list may share one.
 */
type Tile = readonly [label: string, value: ReactNode, alarming?: boolean];

/** The figures at the head of a page. */
export const Tiles = ({ of }: { of: readonly Tile[] }) => (
  <Figures
    label="Figures"
    chosen=""
    onChoose={() => {}}
    figures={of.map(([label, value, alarming]) => ({
      key: label,
      label,
      value: <span className={alarming ? 'text-wait' : ''}>{value}</span>,
      still: true,
    }))}
  />
);
