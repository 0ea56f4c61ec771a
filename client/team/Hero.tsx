import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Card } from '../kit/Card.tsx';
import { type Count, Counts } from '../kit/Counts.tsx';
import { IconTile } from '../kit/Icon.tsx';

interface Props {
  icon: LucideIcon;
  color: string;
  title: string;
  children: ReactNode;
  /** Three figures; the one of money takes the room that it needs. */
  counts: readonly Count[];
}

/** What a page is for, and how the member is doing in it. */
export const Hero = ({ icon, color, title, children, counts }: Props) => (
  <Card className="flex flex-wrap items-center gap-x-8 gap-y-3">
    <div className="flex grow-999 basis-80 items-center gap-3">
      <IconTile icon={icon} color={color} />
      <div className="min-w-0">
        <h2 className="font-semibold text-lg">{title}</h2>
        <p className="text-dense text-soft">{children}</p>
      </div>
    </div>
    <Counts counts={counts} className="grow grid-flow-col justify-between wide:gap-x-8" />
  </Card>
);
