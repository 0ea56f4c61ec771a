/*
 * Edits the stored values of one white-label site in a sheet. The row is loaded by site_id,
 * useEdits keeps the changes on top of it, and GROUPS decides which columns appear and in what
 * order. Saving sends only those changes, then refreshes both the row here and the caller's data
 * through onSaved.
 */
import type { Texts, WhiteLabel } from '../../../contract/sites.ts';
import { Button } from '../../kit/Button.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { FieldGroup } from '../settings/FieldGroup.tsx';
import { SiteField } from '../settings/SiteField.tsx';
import { useEdits } from '../settings/useEdits.ts';
import { usePlanNames } from '../users/usePlanNames.ts';
import { GROUPS, HINTS, LABELS, nameOf } from './columns.ts';
import { DomainField } from './DomainField.tsx';

type Props = { site: WhiteLabel; onSaved: () => unknown; onClose: () => void };

export function BrandingSheet({ site, onSaved, onClose }: Props) {
  const { site_id } = site;
  const row = useLoad(() => callAdmin<{ values: Texts }>('wl_get', { site_id, _quiet: true }));
  // Before the row has arrived the edits rest on an empty record. The fields are drawn inside
  // Loaded, from the loaded values.
  const edits = useEdits(row.data?.values ?? {});
  const plans = usePlanNames();
  const { err, ok, busy, run } = useAction();
  const mayClose = useUnsaved(edits.count > 0);
  const save = () =>
    run(async () => {
      await callAdmin('wl_save', { site_id, values: edits.changes, _quiet: true });
      // Both refreshes must end before the edits are cleared. Cleared earlier, the fields would
      // fall back to the values of the old row until the new one came. If either of them rejects,
      // clear is not reached and the edits stay in the form.
      await Promise.all([row.reload(), onSaved()]);
      edits.clear();
      return 'Saved.';
    });

  // Picks the control by column name. The special columns are tested first; what is left and does
  // not end in _plan_name goes to SiteField, so a new plain column needs no branch here.
  function input(column: string) {
    const [field, label, hint] = [edits.field(column), LABELS[column], HINTS[column]];
    if (column === 'weburl') return <DomainField key={column} hint={hint} {...field} />;
    if (column === 'status')
      return (
        <SelectField key={column} label="Status" options={['active', 'inactive']} hint={hint} {...field} />
      );
    if (!column.endsWith('_plan_name'))
      return <SiteField key={column} column={column} edits={edits} label={label} hint={hint} />;
    // Without plan names a select would have nothing to offer, so the plan becomes a plain text
    // field that can still be edited.
    if (plans.names.length === 0) return <TextField key={column} label={label} {...field} />;
    const options = plans.including(field.value);
    return <SelectField key={column} label={label!} placeholder="-" options={options} {...field} />;
  }

  const footer = (
    <div className="grid grid-cols-1 gap-2">
      <ErrorBox msg={err} />
      <SuccessBox msg={edits.count > 0 ? '' : ok} />
      <Button className="wide:justify-self-end" busy={busy} disabled={edits.count === 0} onClick={save}>
        Save changes
      </Button>
    </div>
  );
  // The order of the tests matters: during a save the sheet does not close and mayClose is not
  // even asked.
  return (
    <Sheet broad title={nameOf(site)} footer={footer} onClose={() => !busy && mayClose() && onClose()}>
      <div className="grid grid-cols-1 gap-5">
        <Loaded of={row} waiting={<Skeleton className="h-200" />}>
          {({ values }) =>
            GROUPS.map(({ columns, ...group }) => {
              // A column that the row lacks is left out, and a group with no column left is not
              // drawn. A row with weburl but no status gives "Domain & status" a single field.
              const present = columns.split(' ').filter((column) => column in values);
              return (
                present.length > 0 && (
                  <FieldGroup key={group.title} {...group}>
                    {present.map(input)}
                  </FieldGroup>
                )
              );
            })
          }
        </Loaded>
      </div>
    </Sheet>
  );
}
