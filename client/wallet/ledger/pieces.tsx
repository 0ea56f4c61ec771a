/*
 * Small pieces that views of a ledger report are built from: a labelled figure, a split bar, a
 * gateway with its badge, a figure to click and some text wrappers. A view gets the loaded report
 * together with `show`, which opens the entries behind a figure once it is given filters. The
 * pieces hold no state and load nothing, so what they draw depends on their props.
 */
import type { ComponentProps, ReactNode } from 'react';
import type { LedgerReport } from '../../../contract/wallet-desk.ts';
import { cx } from '../../kit/cx.ts';
import { gatewayBadge } from '../../logos/Logo.tsx';
import { gatewayName } from './entries.ts';

/** Sets these filters and opens the entries that they find. */
export type ShowEntries = (
  filters: Partial<Record<'type' | 'status' | 'mode' | 'gateway' | 'user', string>>,
) => void;

export type ViewProps = { report: LedgerReport; show: ShowEntries };

/**
 * Accepts numbers or numeric strings. A whole that is zero, negative or not a number gives 0
 * instead of a division by zero. For example, 25 of 200 is 12.5 and becomes 13. Shares are rounded
 * one by one, so three equal parts give 33 each and add up to 99.
 */
export const percent = (part: unknown, whole: unknown) =>
  Number(whole) > 0 ? Math.round((Number(part) / Number(whole)) * 100) : 0;

/**
 * Draws a `dt` with two `dd`, so the caller has to put it inside a `dl`.
 */
export const Figure = ({ label, value, note }: { label: string; value: ReactNode; note: string }) => (
  <div className="min-w-0 rounded-card bg-card px-4 py-3 shadow-card">
    <dt className="text-sm text-soft">{label}</dt>
    <dd className="figures font-semibold text-lg wide:text-2xl">{value}</dd>
    <dd className="text-faint text-sm">{note}</dd>
  </div>
);

/** Shares of one length, side by side: each a percentage and its colour's class. */
export const SplitBar = ({ parts }: { parts: [percent: number, colour: string][] }) => (
  <span aria-hidden className="my-1.5 flex h-1.5 overflow-clip rounded-full bg-sunk">
    {parts.map(([width, colour]) => (
      <span key={colour} className={colour} style={{ width: `${width}%` }} />
    ))}
  </span>
);

/**
 * The `*:` classes reach the direct children, and their `!` lets them win over the badge's own
 * size.
 */
export const Gateway = ({ name }: { name: string }) => (
  <span className="inline-flex min-w-0 items-center gap-2 *:size-6! *:rounded-md *:text-[9px]! *:leading-6!">
    {gatewayBadge(name)}
    {gatewayName(name)}
  </span>
);

/** A figure that leads to the entries behind it. */
export const Lead = ({ className, ...button }: ComponentProps<'button'>) => (
  <button type="button" {...button} className={cx('block w-full text-left transition', className)} />
);

/**
 * Made of a `span`, like `Note`, because a button such as `Lead` may not hold block elements.
 */
export const Spread = ({ children }: { children: ReactNode }) => (
  <span className="flex flex-wrap items-center justify-between gap-x-3 font-semibold">{children}</span>
);

export const Note = ({ children }: { children: ReactNode }) => (
  <span className="block font-normal text-faint text-sm">{children}</span>
);

export const Nothing = ({ children }: { children: ReactNode }) => (
  <p className="py-6 text-center text-soft">{children}</p>
);

/** Above a list whose buttons move money: what each of them does. */
export const Intro = ({ title, text, children }: { title: string; text: ReactNode; children: ReactNode }) => (
  <div className="grid grid-cols-1 gap-2">
    <div>
      <h2 className="font-semibold">{title}</h2>
      <p className="max-w-3xl text-sm text-soft wide:text-dense">{text}</p>
    </div>
    {children}
  </div>
);
