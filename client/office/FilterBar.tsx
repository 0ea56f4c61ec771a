/*
 * Lays out a list's search box and filters for the width at hand, and writes the current choice as
 * a line of text for print. The values live in the list passed as `of`; the one state kept here is
 * whether the filter sheet is open. Controls are drawn by `group`, which passes the list's filter
 * and `change` on to `FilterControl`. On a wide screen they stand in the page, and on a narrow one
 * in a sheet behind a button that shows how many are set.
 */
import { SlidersHorizontal } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { dotted } from '../kit/dotted.ts';
import { Sheet } from '../kit/Sheet.tsx';
import { useNarrow } from '../kit/useMedia.ts';
import { type Control, cleared, filterWords, type Search, setControls } from './controls.ts';
import { FilterControl } from './FilterControl.tsx';
import { SearchBox } from './SearchBox.tsx';
import type { List } from './useList.ts';

interface Props<Key extends string> {
  /**
   * The part of the list that is needed here: its values, what they are when nothing is set, and
   * the ways to change or reload it.
   */
  of: Pick<List<unknown, Key>, 'filter' | 'usual' | 'change' | 'reload' | 'local'>;
  search?: Search<NoInfer<Key>>;
  /** What is false is left out: a filter that is not for everybody. */
  filters?: readonly (Control<NoInfer<Key>> | false)[] | undefined;
}

/** One search and the filters: all in sight where there is room, and behind one button on a phone. */
export function FilterBar<Key extends string>({ of, search, filters = [] }: Props<Key>) {
  const narrow = useNarrow();
  const [choosing, setChoosing] = useState(false);
  const controls = filters.filter((control) => control !== false);
  // Has to stay below the hooks, which React needs to run in the same order on every render.
  if (!search && controls.length === 0) return null;

  // What is typed stands together, so that the chips fit into a line.
  const typed = narrow || !search ? [] : controls.filter(({ kind }) => kind === 'text');
  // What did not go beside the search box. Without a search there is no such place, so text
  // filters stay among these; on a narrow screen the sheet draws all the controls instead.
  const chips = controls.filter((control) => !typed.includes(control));
  const set = setControls(controls, of);
  // False when nothing is set, which React draws as nothing. It has one place per layout: beside
  // the search, after the chips where there is no search, or in the foot of the sheet. The search
  // text is not among the controls that it clears.
  const clear = set.length > 0 && (
    <Button kind="quiet" size={narrow ? 'normal' : 'small'} onClick={() => of.change(cleared(set, of.usual))}>
      Clear filters
    </Button>
  );
  // For days and chips the group carries the label for screen readers. On a narrow screen the same
  // label is also written out, hidden from them so that it is not read twice.
  const group = (control: Control<Key>) => (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset does not wrap with its neighbours
    <div
      key={control.label}
      role="group"
      aria-label={['days', 'chips'].includes(control.kind) ? control.label : undefined}
      className={`flex max-w-full flex-wrap items-center gap-2 wide:gap-1.5 ${control.kind === 'own' ? 'w-full *:flex-1' : '[&>[aria-pressed]]:px-3'}`}
    >
      {narrow && ['days', 'chips'].includes(control.kind) && (
        <span aria-hidden className="w-full font-medium text-dense text-soft">
          {control.label}
        </span>
      )}
      <FilterControl control={control} filter={of.filter} change={of.change} />
    </div>
  );
  // Trimmed, so a search of mere spaces adds no empty quotes to the printed line. Without a search
  // box it is undefined.
  const sought = search && of.filter[search.key].trim();
  // The controls are hidden in print, so this line is what tells a reader of the paper which rows
  // were asked for: the filters in words, then the search in quotes.
  const onPaper = dotted(...filterWords(controls, of), sought && `“${sought}”`);
  return (
    <>
      {onPaper && <p className="hidden font-semibold print:block">{onPaper}</p>}
      <div className="grid grid-cols-1 gap-3 print:hidden">
        {(search || narrow) && (
          <div className="flex gap-2 wide:flex-wrap">
            {search && <SearchBox {...of} search={search} />}
            {typed.length > 0 && (
              <div className="flex gap-2 [&_input]:min-h-11 [&_input]:rounded-field">{typed.map(group)}</div>
            )}
            {/* Where there is room, it moves no row of the list when it comes. */}
            {!narrow && <span className="self-center empty:hidden">{clear}</span>}
            {narrow && controls.length > 0 && (
              <Button
                kind="plain"
                icon={SlidersHorizontal}
                className="px-3!"
                onClick={() => setChoosing(true)}
              >
                <span className={search && 'sr-only'}>Filters</span>{' '}
                {set.length > 0 && (
                  <span className="min-w-5 rounded-full bg-ink px-1 text-card text-sm tabular-nums">
                    {set.length}
                    <span className="sr-only"> set</span>
                  </span>
                )}
              </Button>
            )}
          </div>
        )}
        {!narrow && chips.length > 0 && (
          <div className="flex flex-wrap items-center gap-1.5">
            {chips.map(group)}
            {!search && clear}
          </div>
        )}
        {narrow && choosing && (
          <Sheet
            title="Filters"
            onClose={() => setChoosing(false)}
            footer={
              <div className="flex gap-2 *:flex-1">
                {clear}
                <Button onClick={() => setChoosing(false)}>Show</Button>
              </div>
            }
          >
            <div className="flex flex-wrap gap-x-2 gap-y-4 py-1">{controls.map(group)}</div>
          </Sheet>
        )}
      </div>
    </>
  );
}
