import { useState } from 'react';
import { Button } from '../kit/Button.tsx';
import type { List } from './useList.ts';

/** How many rows are drawn. Another `view` begins anew, and the row at `atLeast` is always among them. */
export function useDrawn(view: string, step: number, atLeast: number) {
  const [state, setState] = useState({ view, drawn: step });
  const drawn = Math.max(state.view === view ? state.drawn : step, Math.ceil(atLeast / step) * step);
  if (state.view !== view || state.drawn !== drawn) setState({ view, drawn });
  return [drawn, (to: number) => setState({ view, drawn: to })] as const;
}

interface Props {
  of: Pick<List<unknown>, 'more' | 'cut' | 'pages' | 'loading'> | undefined;
  count: number;
  drawn: number;
  step: number;
  draw: (to: number) => void;
}

/** The way to the other rows: those that are there already, then those that the service still has. */
export function ListFoot({ of, count, drawn, step, draw }: Props) {
  const left = count - drawn;
  if (of?.pages) return <Pages {...of.pages} />;
  if (left > 0 || of?.more)
    // One button for both, so that the keyboard keeps its place.
    return (
      <Button
        kind="plain"
        className="mx-auto"
        busy={left <= 0 && of?.loading}
        onClick={() => {
          draw(Math.min(drawn, count) + step);
          if (left <= 0) of?.more?.();
        }}
      >
        {left > 0 ? (
          <span>
            Next {Math.min(left, step)} <small className="font-normal text-soft">({left} left)</small>
          </span>
        ) : (
          'Show more'
        )}
      </Button>
    );
  if (!of?.cut) return null;
  return (
    <p className="text-center text-dense text-soft">
      The newest {of.cut.toLocaleString('en-IN')} are shown. A filter finds the others.
    </p>
  );
}

function Pages({ page, size, total, last, turn }: NonNullable<List<unknown>['pages']>) {
  if (page === 1 && last) return null;
  const to = (next: number) => () => {
    turn(next);
    window.scrollTo(0, 0);
  };
  return (
    <nav
      aria-label="Pages"
      className="flex items-center justify-center gap-3 text-dense text-soft tabular-nums"
    >
      <Button kind="plain" size="small" disabled={page === 1} onClick={to(page - 1)}>
        Previous {size}
      </Button>
      Page {page}
      {total !== undefined && ` of ${Math.max(1, Math.ceil(total / size))}`}
      <Button kind="plain" size="small" disabled={last} onClick={to(page + 1)}>
        Next {size}
      </Button>
    </nav>
  );
}
