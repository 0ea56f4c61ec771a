/*
 * Draws a checkbox for each right in the catalog and reports the whole new list on each tick. It
 * holds no state: held comes from the parent, and onChange gives the changed list back. The two
 * tables only add to the look and the words, a red border for the delicate rights and a line on
 * which other right is needed. Ticking one right does not tick the other for it.
 */
import { Checkbox } from '../../kit/Checkbox.tsx';
import { cx } from '../../kit/cx.ts';
import { FieldGroup } from '../settings/FieldGroup.tsx';

/** These cost money, decide about people or show their papers. */
const WITH_CARE = 'dispute_decide kyc_decide kyc_full nsdl_process nsdl_docedit nsdl_docs nsdl_edit'.split(
  ' ',
);

/** These open no page alone. */
const NEEDS: Record<string, string> = {
  check_status: 'view_orders',
  kyc_full: 'kyc_view',
  kyc_decide: 'kyc_view',
  nsdl_docs: 'nsdl_desk',
  nsdl_process: 'nsdl_desk',
  nsdl_docedit: 'nsdl_desk',
  nsdl_review: 'nsdl_desk',
  nsdl_edit: 'nsdl_desk',
  uti_objection: 'view_orders',
};

/** Without what its words add in brackets. */
const shortly = (words = '') => words.replace(/ \(.*/, '');

/** What somebody with this right alone would miss. */
function neededWith(right: string, catalog: Props['catalog']): string {
  // The name of the needed right comes from the catalog, cut before its bracket: "See orders (read
  // only)" becomes "See orders". A right without an entry here gets no line, except overview,
  // which needs any page and not one certain right.
  const needed = NEEDS[right];
  if (needed) return `Only with “${shortly(catalog[needed])}”`;
  return right === 'overview' ? 'Only with a right that opens a page: the numbers stand beside it' : '';
}

type Props = { catalog: Record<string, string>; held: string[]; onChange: (held: string[]) => void };

export function Rights({ catalog, held, onChange }: Props) {
  // The list is built anew from the catalog, so it keeps the catalog's order and has no
  // duplicates. With a, b, c in the catalog and c held, ticking a gives a, c. A held right that
  // the catalog lacks drops out at the first tick.
  const tick = (right: string, on: boolean) =>
    onChange(Object.keys(catalog).filter((key) => (key === right ? on : held.includes(key))));
  return (
    <FieldGroup title="What he may do" className="gap-2! wide:grid-cols-2">
      {Object.entries(catalog).map(([right, words]) => {
        // Looks for the whole name in the split list, not for a part of a string.
        const [care, ticked] = [WITH_CARE.includes(right), held.includes(right)];
        const needed = neededWith(right, catalog);
        return (
          <div
            key={right}
            className={cx(
              'grid rounded-field border text-dense *:px-3 *:py-2',
              care ? 'border-bad/60' : 'border-line',
              ticked && 'bg-brand-tint',
            )}
          >
            <Checkbox
              label={
                <>
                  {words}
                  {care && <b className="font-medium text-bad"> · handle with care</b>}
                  {needed && <span className="block text-sm text-soft">{needed}</span>}
                </>
              }
              checked={ticked}
              onChange={(on) => tick(right, on)}
            />
          </div>
        );
      })}
    </FieldGroup>
  );
}
