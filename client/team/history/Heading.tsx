/*
 * Puts an icon beside a title and a line of text, as the head of a page.
 */
import type { LucideIcon } from 'lucide-react';
import { IconTile } from '../../kit/Icon.tsx';

/**
 * min-w-0 lets long words shrink with the row.
 */
export const Heading = ({ icon, title, text }: { icon: LucideIcon; title: string; text: string }) => (
  <header className="flex items-center gap-3">
    <IconTile icon={icon} />
    <div className="min-w-0">
      <h2 className="font-semibold text-lg wide:text-xl">{title}</h2>
      <p className="text-dense text-soft">{text}</p>
    </div>
  </header>
);
