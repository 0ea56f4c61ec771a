import { type ReactNode, useState } from 'react';
import { useLocation } from 'react-router';
import { Button } from '../kit/Button.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { isDateKey, type RecordColumn, type Row } from '../kit/records.ts';
import { useNarrow } from '../kit/useMedia.ts';
import { AdminRecordRow } from './AdminRecordRow.tsx';
import { RecordCard } from './RecordCard.tsx';
import { RecordTable } from './RecordTable.tsx';
import type { Look } from './recordParts.tsx';
import { useKept } from './useKept.ts';

interface Props {
  cols: RecordColumn[];
  rows: Row[];
  empty?: string;
  /** More controls for a row. */
  actions?: (row: Row) => ReactNode;
  pageSize?: number;
  look?: Look;
  /** Cards on wide screens too. */
  cards?: boolean;
  /** False where the page counts the rows itself. */
  counted?: boolean;
}

/** Rows as the service answered them: a table, cards on phones, rows that open in the console on phones. */
export function RecordList({
  cols,
  rows,
  empty = 'No records found',
  actions,
  pageSize = 20,
  look,
  cards,
  counted = true,
}: Props) {
  const narrow = useNarrow();
  const admin = useLocation().pathname.startsWith('/admin');
  const [shown, showMore] = useShown(rows, pageSize);
  if (!rows.length) return <EmptyState title={empty} />;

  const page = rows.slice(0, shown);
  // Counted from the oldest: what is open in a row stays with it when a newer one comes before it.
  const keyOf = (row: Row, at: number) => row.id ?? rows.length - at;
  const left = rows.length - page.length;
  const next = Math.min(left, pageSize);
  const counts = cols.some(({ h, k }) => h && (isDateKey(k) || k === 'status' || k === 'amount'));
  return (
    <div className="grid grid-cols-1 gap-3">
      {counted && counts && (
        <p className="text-soft text-sm">
          <b className="font-semibold text-ink">{rows.length}</b> {rows.length === 1 ? 'record' : 'records'}
        </p>
      )}
      {admin && narrow ? (
        <div className="grid grid-cols-1 gap-2">
          {page.map((row, at) => (
            <AdminRecordRow key={keyOf(row, at)} cols={cols} row={row} actions={actions} />
          ))}
        </div>
      ) : narrow || cards ? (
        <div className="grid grid-cols-[repeat(auto-fill,minmax(min(100%,330px),1fr))] gap-3">
          {page.map((row, at) => (
            <RecordCard
              key={keyOf(row, at)}
              cols={cols}
              row={row}
              look={look}
              actions={actions}
              place={at % pageSize}
            />
          ))}
        </div>
      ) : (
        <RecordTable cols={cols} rows={page} keyOf={keyOf} actions={actions} />
      )}
      {left > 0 && (
        <Button kind="plain" className="mx-auto" onClick={showMore}>
          <span>
            Next {next} <small className="font-normal text-soft">({left} left)</small>
          </span>
        </Button>
      )}
    </div>
  );
}

const identity = (row: Row) => row.id ?? row.order_id ?? row.reference ?? row;

/**
 * How many rows stand on the page. Other rows begin at the first page again; the same ones, loaded anew after something
 * was done with one of them or with newer ones before them, do not.
 */
function useShown(rows: Row[], pageSize: number) {
  const [{ shown }, keep] = useKept(() => ({ shown: pageSize }), 'rows');
  const [state, setState] = useState({ rows, pageSize });
  const newer = rows.length - state.rows.length;
  const same =
    state.pageSize === pageSize &&
    newer >= 0 &&
    state.rows.every((row, at) => identity(row) === identity(rows[at + newer]!));
  if (!same) {
    setState({ rows, pageSize });
    keep({ shown: pageSize });
  }
  return [same ? shown : pageSize, () => keep({ shown: shown + pageSize })] as const;
}
