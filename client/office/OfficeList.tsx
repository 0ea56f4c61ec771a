/*
 * Joins a description's filters, summary, rows and story into one screen. The data comes either
 * from `of`, which brings its own filter, opened row and loading state, or from plain `rows`, for
 * which the opened row is kept here. Rows are known by their keys as strings: the opened key picks
 * the story, marks the row and makes sure that it is drawn. Opening a row that is already open
 * closes it.
 */
import { useEffect, useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { ErrorState } from '../kit/ErrorState.tsx';
import { counted, formatCount } from '../kit/format.ts';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { useNarrow } from '../kit/useMedia.ts';
import { useRowKeys } from '../kit/useRowKeys.ts';
import { receiptButton } from './columns.tsx';
import { cleared, setControls } from './controls.ts';
import { daysWords } from './DayChips.tsx';
import type { Description } from './description.ts';
import { FilterBar } from './FilterBar.tsx';
import { ListFoot, useDrawn } from './ListFoot.tsx';
import { ListRows } from './ListRows.tsx';
import { Summary } from './Summary.tsx';
import { DeedsShown } from './useDeeds.tsx';
import { type Changes, type Filter, idOf, type List } from './useList.ts';
import { WithStory } from './WithStory.tsx';

type Extent = Pick<List<unknown>, 'pages' | 'more' | 'cut'>;

/** What the filters find in all, or only what is here where the service may have more. */
function countWords({ length }: readonly unknown[], of?: Extent) {
  // With `more` or `cut` the length is not the whole, so 40 rows read as "40 shown". Pages go by
  // their own `total` instead, and fall back to the same words while it is undefined.
  const all = of?.more || of?.cut ? undefined : length;
  const total = of?.pages ? of.pages.total : all;
  return total === undefined ? `${formatCount(length)} shown` : counted(total, 'record');
}

/** Every list of the office: filters, totals, rows and a row's story, in all their states. */
export function OfficeList<Row, Key extends string = never>(props: Description<Row, Key>) {
  const { of, label, tabs, story, step = 20 } = props;
  const narrow = useNarrow();
  // Null stands for rows that have not come yet, and an empty array for none found; the two are
  // drawn differently below.
  const rows = of ? of.rows : (props.rows ?? null);
  // Without a `keyOf` or an id the position serves as key, so such a key names another row once
  // the order changes.
  const keyOf = of?.keyOf ?? props.keyOf ?? ((row: Row) => idOf(row) ?? rows?.indexOf(row));
  // Kept as strings because `chosen` and `openKey` are strings and are looked up in here.
  const keys = rows?.map((row) => String(keyOf(row))) ?? [];

  const [chosen, choose] = useState('');
  // A chosen key that is not among the rows has index -1, which reads as undefined and so as
  // nothing opened. That covers the empty string at the start and a row that has since gone.
  const opened = (story && (of ? of.opened : rows?.[keys.indexOf(chosen)])) ?? null;
  const openKey = opened === null ? '' : String(keyOf(opened));
  const open = of?.open ?? choose;
  useRowKeys(keys, openKey, open);
  // What was said about one row must not stand beside another.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows the opened row and the filters
  useEffect(() => of?.forget(), [openKey, of?.view]);
  // The assertion holds because `opened` can be other than null only where there is a `story`.
  const told = opened === null ? null : story!(opened);
  // `ListRows` leaves the receipt out of the rows where there is a story, so it is offered here,
  // with the `true` that the rows pass on a narrow window.
  const share =
    opened !== null &&
    props.receipt &&
    receiptButton(opened, [...(props.columns ?? []), ...props.receipt], true);
  // While a story is open the outcome is told in its foot, and `DeedsShown` gets an empty one so
  // that it is not told twice.
  const foot = (of?.outcome || told?.foot) && (
    <div className="grid grid-cols-1 gap-2">
      {of?.outcome}
      {told?.foot}
    </div>
  );
  const body = (
    <>
      {told?.body}
      {share && <div className="mt-3 grid">{share}</div>}
    </>
  );

  // Plain rows have no view, so their joined keys stand in, and a changed set of rows starts again
  // at one step. An opened row at index 34 asks for 35, which steps of 20 round up to 40; with
  // nothing opened the index is -1 and asks for 0. Pages skip this limit and draw all their rows.
  const [drawn, draw] = useDrawn(of?.view ?? keys.join(), step, keys.indexOf(openKey) + 1);
  const dimmed = of?.stale ? 'opacity-50 transition' : 'transition';
  const count = rows && (props.count ?? countWords(rows, of));
  // Needed only for the summary on a narrow window, which puts the chosen days into words.
  const days = props.filters
    ?.filter((control) => control !== false)
    .find((control) => control.kind === 'days');
  // Rows already here stay in sight with the error beside them. Without rows this box gets no
  // message, and `ErrorState` takes the place of the list.
  const failure = <ErrorBox msg={rows && of?.error} />;

  return (
    <WithStory onClose={() => open('')} story={told && { ...told, body, foot }}>
      <div className="grid grid-cols-1 gap-2 wide:gap-3">
        {of && tabs && (
          <Tabs
            chips
            label={label}
            tabs={tabs.options}
            value={of.filter[tabs.key]}
            onChange={(value) => of.change({ [tabs.key]: value } as Changes<Key>)}
          />
        )}
        {of && <FilterBar of={of} search={props.search} filters={props.filters} />}
        {(of || props.tools || props.totals || (count && keys.length > 0)) && (
          <Summary
            count={count}
            days={
              narrow && days ? daysWords(days.shown ?? (of?.filter as Filter<'from' | 'to'>), days.any) : ''
            }
            totals={(rows && props.totals) || []}
            // No file is made of rows that belong to the filters before.
            tools={
              props.tools && (
                <div inert={of?.stale} className="contents">
                  {props.tools}
                </div>
              )
            }
            dimmed={dimmed}
            reload={of?.reload}
          />
        )}
        {props.children}
        {failure}
        <div inert={of?.stale} aria-busy={of?.loading} className={dimmed}>
          {!rows && of?.error ? (
            <ErrorState msg={of.error} onRetry={of.reload} />
          ) : rows?.length === 0 ? (
            <Nothing {...props} />
          ) : (
            <ListRows
              {...props}
              all={rows}
              drawn={of?.pages ? Number.POSITIVE_INFINITY : drawn}
              keyOf={keyOf}
              opened={openKey}
              onOpen={
                story ? (row) => open(String(keyOf(row)) === openKey ? '' : String(keyOf(row))) : props.onOpen
              }
            />
          )}
        </div>
        {/* The first one is out of sight by now. */}
        {drawn > step && failure}
        {rows && !of?.stale && <ListFoot of={of} count={rows.length} drawn={drawn} step={step} draw={draw} />}
        {of && <DeedsShown of={{ dialog: of.dialog, outcome: told ? '' : of.outcome }} />}
      </div>
    </WithStory>
  );
}

/** Whoever came by a filtered view and searches would think that there is no such thing. */
function Nothing<Row, Key extends string>({ of, search, filters = [], empty }: Description<Row, Key>) {
  // The days are left out, so searching without the filters still keeps the chosen range.
  const controls = filters.filter((control) => control !== false).filter(({ kind }) => kind !== 'days');
  // Nothing is offered to clear unless a search text is set, however many filters are.
  const hiding = of && search && of.filter[search.key] ? setControls(controls, of) : [];
  const title = empty ?? 'No records found';
  // Plain rows have no filter that could be changed, so the words stand alone.
  if (!of) return <p className="rounded-card bg-card px-4 py-6 text-center text-soft shadow-card">{title}</p>;
  return (
    <EmptyState
      title={title}
      action={
        hiding.length > 0 && (
          <Button kind="plain" onClick={() => of.change(cleared(hiding, of.usual))}>
            Search without the filters
          </Button>
        )
      }
    />
  );
}
