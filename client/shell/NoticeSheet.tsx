/*
 * Shows the whole notice in a sheet, keeping its line breaks and scrolling inside once it passes
 * 60% of the screen's height.
 */
import { Megaphone } from 'lucide-react';
import { Sheet } from '../kit/Sheet.tsx';

interface Props {
  note: string;
  open: boolean;
  onClose: () => void;
}

/** The site's notice in full. */
export default function NoticeSheet({ note, ...sheet }: Props) {
  return (
    <Sheet {...sheet} title="Notice" icon={<Megaphone aria-hidden className="size-5 text-brand" />}>
      <p className="max-h-[60dvh] overflow-y-auto whitespace-pre-line">{note}</p>
    </Sheet>
  );
}
