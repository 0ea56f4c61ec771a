import { X } from 'lucide-react';
import { type FocusEvent, type ReactNode, useEffect, useRef } from 'react';
import { IconButton } from '../kit/IconButton.tsx';
import { Sheet } from '../kit/Sheet.tsx';
import { useMedia } from '../kit/useMedia.ts';

export interface Story {
  title: ReactNode;
  note?: ReactNode;
  badge?: ReactNode;
  body: ReactNode;
  /** Stays in view at its foot. */
  foot?: ReactNode;
}

interface Props {
  /** The list with its filters: the story stands beside all of it, as high as the window. */
  children: ReactNode;
  /** Of the chosen row; null while none is chosen. */
  story: Story | null;
  onClose: () => void;
}

/** Whether a story stands beside its list, which then has less room. */
export const useStoryBeside = () => useMedia('(min-width: 1180px)');

/** The keyboard goes along: into the story when it opens, back to its row when it closes, and never nowhere. */
function useFocusAlong(open: boolean) {
  const list = useRef<HTMLDivElement>(null);
  const story = useRef<HTMLElement>(null);
  const row = useRef<HTMLElement>(null);
  const inside = useRef(false);
  useEffect(() => {
    // What was pressed may be gone together with what it did.
    if (open && inside.current && document.activeElement === document.body)
      story.current?.focus({ preventScroll: true });
    if (open)
      row.current = list.current?.querySelector<HTMLElement>('[data-opens][aria-expanded=true]') ?? null;
  });
  useEffect(() => {
    const { activeElement } = document;
    if (open) {
      if (!activeElement?.matches('input, select, textarea')) story.current?.focus({ preventScroll: true });
    } else if (activeElement === document.body) row.current?.focus();
  }, [open]);
  const follow = {
    onFocus: () => {
      inside.current = true;
    },
    onBlur: ({ relatedTarget }: FocusEvent) => {
      if (relatedTarget) inside.current = false;
    },
  };
  return { list, story, follow };
}

/** A list with one row's story: beside it on wide screens, so that the list stays in view, and over it elsewhere. */
export function WithStory({ children, story, onClose }: Props) {
  const beside = useStoryBeside();
  const focus = useFocusAlong(beside && story !== null);
  if (!beside) {
    return (
      <>
        {children}
        {story && (
          <Sheet
            onClose={onClose}
            title={story.title}
            note={story.note}
            icon={story.badge}
            footer={story.foot}
          >
            {story.body}
          </Sheet>
        )}
      </>
    );
  }
  return (
    <div className="flex items-start gap-5">
      <div ref={focus.list} className="min-w-0 flex-1">
        {children}
      </div>
      {story && (
        <aside
          ref={focus.story}
          {...focus.follow}
          tabIndex={-1}
          aria-label="Details"
          onKeyDown={(event) => event.key === 'Escape' && onClose()}
          // What the page's head and the gaps leave of the window.
          className="sticky top-5 flex max-h-[calc(100dvh-112px)] w-84 shrink-0 animate-rise flex-col rounded-card bg-card shadow-card outline-none"
        >
          <header className="flex items-start gap-2 py-3 pr-2 pl-5">
            <div className="min-w-0 flex-1 pt-1.5">
              <div className="flex flex-wrap items-center gap-x-2.5 gap-y-1">
                <h2 className="font-semibold text-2xl tabular-nums">{story.title}</h2>
                {story.badge}
              </div>
              {story.note && <p className="text-dense text-soft">{story.note}</p>}
            </div>
            <IconButton icon={X} label="Close" onClick={onClose} />
          </header>
          <div className="scroll-thin min-h-0 flex-1 overflow-y-auto px-5 pt-2 pb-5">{story.body}</div>
          {story.foot && <footer className="border-line border-t p-3">{story.foot}</footer>}
        </aside>
      )}
    </div>
  );
}
