import type { ReactNode } from 'react';

interface Props {
  /** What is sold here, above the heading. */
  kicker: string;
  title: string;
  text: string;
  art: ReactNode;
  /** Under the words, where there is room. */
  children?: ReactNode;
}

/** On a low screen the number pad needs the room: then only a screen reader finds these words. */
export const Hero = ({ kicker, title, text, art, children }: Props) => (
  <header className="flex items-center gap-4 rounded-card bg-linear-110 from-[#0b5d57] via-[#0f766e] to-[#1b4f7a] px-4 py-3 text-white [@media(max-height:839px)_and_(max-width:719px)]:sr-only wide:px-6 wide:py-5">
    <div className="min-w-0 flex-1">
      <p className="font-medium text-white/85 text-xs max-wide:sr-only wide:text-dense">{kicker}</p>
      <h2 className="font-semibold text-lg wide:text-2xl">{title}</h2>
      <p className="text-sm text-white/90 wide:text-base">{text}</p>
      {children}
    </div>
    {art}
  </header>
);
