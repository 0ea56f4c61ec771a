import { Megaphone } from 'lucide-react';
import './shell.css';
import { tickerSeconds } from './notice.ts';

const copy = 'shrink-0 pr-16 whitespace-pre';

/**
 * The notice runs through for ever; the second copy follows the first, so that the loop has no jump.
 * Where nothing may move, it ends in an ellipsis.
 */
export const NoticeTicker = ({ text, onOpen }: { text: string; onOpen: () => void }) => (
  <button
    type="button"
    onClick={onOpen}
    className="reach group flex min-h-9 wide:min-h-11 w-full items-center gap-2.5 rounded-field bg-brand-tint px-3.5 text-left font-medium text-brand text-dense"
  >
    <span className="sr-only">Open notice:</span>
    <Megaphone aria-hidden className="size-4.5 shrink-0" />
    <span className="flex-1 overflow-hidden">
      <span
        className="flex w-max animate-[ticker_linear_infinite] group-hover:[animation-play-state:paused] group-active:[animation-play-state:paused] motion-reduce:w-auto"
        style={{ animationDuration: `${tickerSeconds(text)}s` }}
      >
        <span className={`${copy} motion-reduce:shrink motion-reduce:truncate motion-reduce:pr-0`}>
          {text}
        </span>
        <span className={`${copy} motion-reduce:hidden`} aria-hidden>
          {text}
        </span>
      </span>
    </span>
  </button>
);
