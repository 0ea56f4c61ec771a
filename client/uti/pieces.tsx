/*
 * Holds display pieces for the UTI pages: the logo, a heading card for a service and a strip of
 * figures. They keep no state and draw just what they are given.
 */
import type { ReactNode } from 'react';
import { Badge } from '../kit/Badge.tsx';
import { Card } from '../kit/Card.tsx';
import { type Count, Counts } from '../kit/Counts.tsx';
import type { Tone } from '../kit/records.ts';

/**
 * The image is 14 pixels lower than its white frame, so at the usual 56 it is 42 high with 7
 * pixels free above and below. A `size` has to be well above 14 to leave a visible logo.
 */
export const UtiLogo = ({ size = 56 }: { size?: number }) => (
  <span
    className="grid w-fit shrink-0 place-items-center rounded-field bg-white px-1.5"
    style={{ height: size }}
  >
    <img
      src="/brand/utiitsl-logo.png"
      alt="UTIITSL - UTI Infrastructure Technology and Services Limited"
      style={{ height: size - 14 }}
    />
  </span>
);

interface HeadProps {
  /** A small title, or a logo. */
  over: ReactNode;
  title: ReactNode;
  text: string;
  /**
   * The word and its colour travel as one pair, so a caller cannot give one without the other.
   */
  state: readonly [word: string, tone: Tone];
  /**
   * Each text also serves as the React key, so no text may occur twice. Leaving the list out drops
   * the whole paragraph.
   */
  badges?: readonly string[];
  /**
   * Placed between the text and the badges.
   */
  children?: ReactNode;
}

/** What a service is, and how far the member has come with it. */
export const Head = ({ over, title, text, state: [word, tone], badges, children }: HeadProps) => (
  <Card className="grid grid-cols-1 gap-3">
    <div>
      <div className="flex items-center justify-between gap-3 font-medium text-faint text-sm">
        {over}
        <Badge tone={tone}>{word}</Badge>
      </div>
      <h2 className="mt-1 font-semibold text-xl">{title}</h2>
      <p className="text-dense text-soft">{text}</p>
    </div>
    {children}
    {badges && (
      <p className="flex flex-wrap gap-1.5">
        {badges.map((badge) => (
          <Badge key={badge}>{badge}</Badge>
        ))}
      </p>
    )}
  </Card>
);

/** A few figures side by side. */
export const Counters = ({ of }: { of: readonly Count[] }) => (
  <Counts counts={of} className="grid-flow-col rounded-field bg-sunk px-3.5 py-2.5" />
);
