/*
 * Lists steps in order, each with a round mark holding its icon or its place, counted from 1. The
 * mark is hidden from screen readers, since the ordered list already conveys the place.
 */
import type { LucideIcon } from 'lucide-react';

/**
 * The title is also the React key, so titles within one list must differ.
 */
export type HowStep = readonly [title: string, text: string, icon?: LucideIcon];

/** A service in a few steps, numbered unless they bring icons. */
export const HowItWorks = ({ steps }: { steps: readonly HowStep[] }) => (
  <ol className="grid gap-3">
    {steps.map(([title, text, Icon], at) => (
      <li key={title} className="flex gap-3">
        <span
          aria-hidden
          className="grid size-8 shrink-0 place-items-center rounded-full bg-brand-tint font-semibold text-brand text-dense"
        >
          {Icon ? <Icon className="size-4" /> : at + 1}
        </span>
        <p className="min-w-0">
          <b className="block font-semibold">{title}</b>
          <span className="text-dense text-soft">{text}</span>
        </p>
      </li>
    ))}
  </ol>
);
