/*
 * Lists PAN applications through DayHistory, with chips that choose a status and a row of figures
 * over the loaded rows. A tap on a chip changes `status`, which goes into the request as well as
 * into the summary, so the rows and the figures above them always speak of the same choice.
 */
import { useState } from 'react';
import { Chip, Chips } from '../../kit/Chips.tsx';
import type { Row } from '../../kit/records.ts';
import { DayHistory } from '../../lists/DayHistory.tsx';
import { pan2Columns, withCardWords } from '../columns.ts';
import { Counters } from '../pieces.tsx';
import { ApplicationActions } from './ApplicationActions.tsx';

/**
 * Other statuses, such as Failed, go into the total only, so these three figures need not add up
 * to it.
 */
const COUNTED = ['Success', 'Pending', 'Objection'];

/** Of the others nothing is known while the service was asked for one status. */
const counted = (rows: Row[], asked: string) =>
  asked
    ? [[asked, rows.length] as const]
    : [['Applications', rows.length] as const, ...COUNTED.map((word) => [word, count(rows, word)] as const)];

/**
 * Case does not matter, and a row without a status becomes the word "undefined", which matches
 * none of the counted words.
 */
const count = (rows: Row[], word: string) =>
  rows.filter(({ status }) => String(status).toLowerCase() === word.toLowerCase()).length;

export function UtiPanHistory() {
  const [status, setStatus] = useState('');
  return (
    <DayHistory
      module="utipan"
      action="history"
      asked={{ status }}
      search="Search name, order or reference"
      cols={pan2Columns}
      shown={withCardWords}
      empty="No applications in this period."
      summary={(rows) => <Counters of={counted(rows, status)} />}
      actions={(row, reload) => <ApplicationActions row={row} reload={reload} />}
      filters={
        <Chips label="Filter by status">
          {['', 'Pending', 'Success', 'Objection', 'Failed'].map((word) => (
            <Chip key={word} selected={word === status} onClick={() => setStatus(word)}>
              {word || 'All'}
            </Chip>
          ))}
        </Chips>
      }
    />
  );
}
