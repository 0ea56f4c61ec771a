/*
 * Lists the billers with filters, paging, ticks and a CSV export, and changes them singly or in
 * bulk. `useList` holds the filter, which drives the page request, the export and the
 * whole-category switch alike. The bulk buttons work on the ticked ids, and Edit opens
 * `BillerEditor` for one row. After a change the parent is told through `onChanged`, because the
 * category totals it passes in may have moved.
 */
import { useState } from 'react';
import { type Biller, type DeskCategory, EXPORTED_COLUMNS } from '../../../contract/biller-desk.ts';
import { csvText } from '../../../contract/csv.ts';
import { Button } from '../../kit/Button.tsx';
import { CsvButton } from '../../office/CsvButton.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { useTicks } from '../../office/useTicks.ts';
import { callAdmin, callAdminEnvelope, told } from '../../shell/callAdmin.ts';
import { BillerEditor } from './BillerEditor.tsx';
import { BILLER_COLUMNS } from './billerColumns.tsx';

/**
 * The values are text because they go into the filter as they are. The "On + off" choice is not
 * listed here; it comes from the `any` label of the select.
 */
const STATES = [
  { value: '1', label: 'Only ON' },
  { value: '0', label: 'Only OFF' },
];

const FLAGS = [
  { value: 'review', label: 'To review' },
  { value: 'missing', label: 'Not in sheet' },
  { value: 'nocomm', label: 'No commission' },
  { value: 'linked', label: 'Linked to operator' },
];

/**
 * Sends the current filter without a page number, unlike `load`. Column names come from
 * `EXPORTED_COLUMNS` and serve both as the heading and as the key read from each row, so adding a
 * name there adds a column to the file.
 */
const exported = async (filter: object) =>
  csvText(
    await callAdmin<Biller[]>('mkb_export', { ...filter, _quiet: true }),
    EXPORTED_COLUMNS.map((name) => [name, (row) => row[name]]),
    { quote: 'values' },
  );

export function BillerTable({
  categories,
  onChanged,
}: {
  categories: DeskCategory[];
  onChanged: () => unknown;
}) {
  const list = useList({
    filters: { q: '', category: '', active: '', flag: '' },
    async load(filter, { page }) {
      // Uses the envelope because the total stands beside the rows in the answer and paging needs
      // both. The page size given below is not part of this request.
      const { results, total } = await callAdminEnvelope('mkb_list', {
        ...filter,
        page,
        _quiet: true,
      });
      // The cast only informs the type checker; the rows are not checked at run time. Number lets
      // a total that arrives as text, such as "120", be used as a count.
      return { rows: results as Biller[], total: Number(total) };
    },
    limit: 50,
    paged: true,
  });
  const ticks = useTicks();
  // Undefined means that no editor is open. The check below compares with undefined rather than
  // testing for truth, so the id itself does not decide whether it opens.
  const [edited, setEdited] = useState<number>();
  const { category } = list.filter;
  // Spread into an array because the request needs a plain list and the bar needs its length.
  const ids = [...ticks.keys];

  // The common path for all bulk changes. The ticks are cleared only after the server has accepted
  // the call, so a failed attempt keeps the selection for another try. The server's own message is
  // returned last, once the parent has refreshed.
  async function bulk(op: string, fields: object) {
    const message = await told('mkb_bulk', { op, ...fields });
    ticks.clear();
    await onChanged();
    return message;
  }
  // Asks first and passes the PIN on, since this opens billers to customers. The number in the
  // question and the ids that are sent come from the same array, so the count matches what will be
  // switched. The bar's "Switch OFF" calls `bulk` without asking.
  const switchOn = () =>
    list.ask({
      title: 'Switch ON',
      question: `Switch ON ${ids.length} selected?`,
      effect: 'Shops can pay their bills at once, where the category and the master switch are ON.',
      action: 'Switch ON',
      run: ({ t_pin }) => bulk('on', { ids, t_pin }),
    });
  // Acts on the category chosen in the filter, not on ticks; its button exists only while a
  // category is chosen. It asks because it reaches billers beyond the visible page, but `pin:
  // false` spares the PIN for switching off.
  const categoryOff = () =>
    list.ask({
      title: 'Switch OFF',
      question: `Switch OFF every biller of "${category}"?`,
      action: 'Switch OFF',
      danger: true,
      pin: false,
      // The empty `ids` beside a category name is what sets this call apart from the bar's "off",
      // which sends ids and no category. Any ticks present play no part in it, though `bulk`
      // clears them afterwards.
      run: () => bulk('off', { ids: [], category }),
    });
  // Shared by the buttons of this table, so they are all disabled while the list is busy. It is
  // spread before `kind="danger"` on the category button, which lets that one override the kind.
  // `as const` keeps the words as literal types instead of plain strings.
  const small = { kind: 'plain', size: 'small', disabled: list.busy } as const;

  return (
    <>
      <OfficeList
        label="Billers"
        of={list}
        search={{ key: 'q', placeholder: 'Search name, OpId or biller id', live: true }}
        filters={[
          {
            kind: 'select',
            key: 'category',
            label: 'Category',
            any: 'All categories',
            options: categories.map(({ name, total }) => ({ value: name, label: `${name} (${total})` })),
          },
          { kind: 'select', key: 'active', label: 'Switch', any: 'On + off', options: STATES },
          { kind: 'select', key: 'flag', label: 'State', any: 'Any state', options: FLAGS },
        ]}
        tools={
          <>
            {category && (
              <Button {...small} kind="danger" onClick={categoryOff}>
                OFF: whole "{category}"
              </Button>
            )}
            <CsvButton name="mobikwik-billers.csv" text={() => exported(list.filter)}>
              Download CSV
            </CsvButton>
          </>
        }
        ticks={ticks}
        columns={BILLER_COLUMNS}
        actions={({ id }) => (
          <Button {...small} onClick={() => setEdited(id)}>
            Edit
          </Button>
        )}
        empty={
          categories.length > 0
            ? 'No biller matches this filter.'
            : 'No billers. Import the operator sheet first.'
        }
      >
        {ids.length > 0 && (
          <div className="flex flex-wrap items-center gap-2 rounded-field bg-brand-tint px-3.5 py-2 text-dense">
            <b className="mr-auto font-semibold">{ids.length} selected</b>
            <Button {...small} onClick={switchOn}>
              Switch ON
            </Button>
            <Button {...small} onClick={() => list.act(() => bulk('off', { ids }))}>
              Switch OFF
            </Button>
            <Button {...small} onClick={() => list.act(() => bulk('reviewed', { ids }))}>
              Mark reviewed
            </Button>
          </div>
        )}
      </OfficeList>
      {edited !== undefined && (
        <BillerEditor
          id={edited}
          onClose={() => setEdited(undefined)}
          onSaved={() => Promise.all([list.reload(), onChanged()])}
        />
      )}
    </>
  );
}
