/*
 * Cuts the loaded rows to the number drawn and gives them to the description's own `draw`, or else
 * to `Lines` or `Table` by the width of the window. Both take the same props, so the columns and
 * the buttons of a row are settled here once.
 */
import { LoadingBlock } from '../kit/Spinner.tsx';
import { useNarrow } from '../kit/useMedia.ts';
import { drawnColumns, receiptButton } from './columns.tsx';
import type { Description } from './description.ts';
import { Lines } from './Lines.tsx';
import type { RowsProps } from './rows.tsx';
import { Table } from './Table.tsx';
import { useStoryBeside } from './WithStory.tsx';

type Props<Row> = Pick<
  Description<Row, never>,
  'label' | 'columns' | 'draw' | 'actions' | 'receipt' | 'story' | 'ticks'
> &
  Pick<RowsProps<Row>, 'keyOf' | 'opened' | 'onOpen'> & { all: readonly Row[] | null; drawn: number };

/** The rows in the form that the window has room for. */
export function ListRows<Row>({ all, drawn, draw, actions, receipt, ...props }: Props<Row>) {
  const { label, keyOf, opened, onOpen, ticks } = props;
  const narrow = useNarrow();
  // While a story stands beside the list, the minor columns are left out to make room.
  const besideStory = useStoryBeside() && opened !== '';
  // Null is kept, as it tells the forms below to show their waiting rows.
  const rows = all?.slice(0, drawn) ?? null;
  if (draw) return rows ? draw(rows) : <LoadingBlock />;

  const columns = (props.columns ?? []).filter((column) => column !== false);
  // Where a row has a story, the receipt stands there, and more rows are in sight.
  const inRow = !props.story && receipt;
  const controls = (row: Row) => {
    const own = actions?.(row);
    // This is falsy without a receipt in the row or when `receiptButton` gives nothing; then the
    // row's own actions stand alone.
    const share = inRow && receiptButton(row, [...columns, ...inRow], narrow);
    return share ? (
      <>
        {own}
        {share}
      </>
    ) : (
      own
    );
  };
  const Rows = narrow ? Lines : Table;
  return (
    <Rows
      {...{ label, rows, keyOf, opened, onOpen, ticks }}
      columns={drawnColumns(columns).filter(({ minor }) => !(minor && besideStory))}
      controls={actions || inRow ? controls : undefined}
      keys={all?.map(keyOf) ?? []}
    />
  );
}
