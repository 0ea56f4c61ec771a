import { Checkbox } from '../../kit/Checkbox.tsx';
import { cx } from '../../kit/cx.ts';
import { FieldGroup } from '../settings/FieldGroup.tsx';

/** These cost money, decide about people or show their papers. */
const WITH_CARE = 'dispute_decide kyc_decide kyc_full nsdl_process nsdl_docedit nsdl_docs nsdl_edit'.split(
  ' ',
);

type Props = { catalog: Record<string, string>; held: string[]; onChange: (held: string[]) => void };

export function Rights({ catalog, held, onChange }: Props) {
  const tick = (right: string, on: boolean) =>
    onChange(Object.keys(catalog).filter((key) => (key === right ? on : held.includes(key))));
  return (
    <FieldGroup title="What he may do" className="gap-2! wide:grid-cols-2">
      {Object.entries(catalog).map(([right, words]) => {
        const [care, ticked] = [WITH_CARE.includes(right), held.includes(right)];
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
