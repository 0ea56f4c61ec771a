/*
 * Lists the biller categories with a switch for each. Turning one on goes through a question that
 * collects the PIN, turning one off happens on the click, and both end in `flip`. The rows are
 * drawn from the parent's `categories`, so a new state shows only once the parent passes fresh
 * data.
 */
import type { DeskCategory } from '../../../contract/biller-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { counted } from '../../kit/format.ts';
import { ListRow } from '../../kit/ListRow.tsx';
import { DeedsShown, useDeeds } from '../../office/useDeeds.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { OnOff } from './billerColumns.tsx';

/**
 * Sends the opposite of the state the row was drawn with: an active category sends '0', an
 * inactive one '1'. The target is a fixed value, so repeating the call for the same row asks for
 * the same state and does not switch it back.
 */
async function flip({ name, label, sort, active }: DeskCategory, t_pin = '') {
  // Name, label and sort are sent back unchanged along with the new state, as this call carries
  // the category's settings together and not just the switch.
  await callAdmin('mkb_category_save', {
    name,
    label,
    sort,
    active: active ? '0' : '1',
    t_pin,
    _quiet: true,
  });
  return 'Saved.';
}

export function CategorySwitches({
  categories,
  onChanged,
}: {
  categories: DeskCategory[];
  onChanged: () => unknown;
}) {
  const deeds = useDeeds(onChanged);
  // The effect line tells how much would open: with `on_count` 12 and `total` 40 it reads "12 of
  // its 40 billers are switched on." The billers' own switches are not touched by this request.
  const switchOn = (category: DeskCategory) =>
    deeds.ask({
      title: 'Switch ON',
      question: `Switch ON "${category.name}"?`,
      effect: `${category.on_count} of its ${category.total} billers are switched on.`,
      action: 'Switch ON',
      run: ({ t_pin }) => flip(category, t_pin),
    });
  return (
    <Card className="max-w-3xl">
      <p className="mb-2 text-dense text-soft">
        A biller reaches customers only when the master switch, its category AND the biller itself are all ON.
        Switching a category ON needs your PIN.
      </p>
      {categories.length === 0 && <EmptyState title="No categories yet. Import the operator sheet first." />}
      <div>
        {categories.map((one) => (
          <ListRow
            key={one.name}
            title={one.name}
            note={`${counted(one.total, 'biller')} · ${one.on_count} on`}
            end={
              <span className="flex items-center gap-2">
                <OnOff on={one.active} />
                <Button
                  kind="plain"
                  size="small"
                  className="w-27"
                  disabled={deeds.busy}
                  onClick={() => (one.active ? deeds.act(() => flip(one)) : switchOn(one))}
                >
                  {one.active ? 'Switch OFF' : 'Switch ON'}
                </Button>
              </span>
            }
          />
        ))}
      </div>
      <DeedsShown of={deeds} />
    </Card>
  );
}
