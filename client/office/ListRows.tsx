import type { Row as AnyRow } from '../kit/records.ts';
import { isBlank } from '../kit/records.ts';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { useNarrow } from '../kit/useMedia.ts';
import { RowShareButton } from '../receipt/RowShareButton.tsx';
import { drawnColumns, receiptColumns } from './columns.tsx';
import type { Description } from './description.ts';
import { Lines } from './Lines.tsx';
import type { RowsProps } from './rows.tsx';
import { Table } from './Table.tsx';
import { useStoryBeside } from './WithStory.tsx';

type Props<Row> = Pick<
  Description<Row, never>,
  'label' | 'columns' | 'draw' | 'actions' | 'receipt' | 'ticks'
> &
  Pick<RowsProps<Row>, 'keyOf' | 'opened' | 'onOpen'> & { all: readonly Row[] | null; drawn: number };

/** The rows in the form that the window has room for. */
export function ListRows<Row>({ all, drawn, draw, actions, receipt, ...props }: Props<Row>) {
  const { label, keyOf, opened, onOpen, ticks } = props;
  const narrow = useNarrow();
  const besideStory = useStoryBeside() && opened !== '';
  const rows = all?.slice(0, drawn) ?? null;
  if (draw) return rows ? draw(rows) : <LoadingBlock />;

  const columns = (props.columns ?? []).filter((column) => column !== false);
  const controls = (row: Row) => {
    const { amount, status } = row as AnyRow;
    const own = actions?.(row);
    if (!receipt || (isBlank(amount) && isBlank(status))) return own;
    return (
      <>
        {own}
        <RowShareButton row={row as AnyRow} cols={receiptColumns(columns)} label={narrow} />
      </>
    );
  };
  const Rows = narrow ? Lines : Table;
  return (
    <Rows
      {...{ label, rows, keyOf, opened, onOpen, ticks }}
      columns={drawnColumns(columns).filter(({ minor }) => !(minor && besideStory))}
      controls={actions || receipt ? controls : undefined}
      keys={all?.map(keyOf) ?? []}
    />
  );
}
