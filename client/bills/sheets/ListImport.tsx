/*
 * Uploads the value lists that customers pick from, out of one JSON file. `read` brings the
 * entries into a fixed shape in the browser alone, the card shows each name and count, and `save`
 * sends list after list in slices.
 */
import { callAdmin } from '../../shell/callAdmin.ts';
import { ImportCard, type Progress } from './ImportCard.tsx';
import { readJsonList } from './read-file.ts';

type ValueList = { name: string; items: unknown[] };

const SLICE = 2500;

/**
 * A malformed entry does not stop the file: null becomes a list with an empty name and no items.
 */
const read = async (file: File): Promise<ValueList[]> =>
  ((await readJsonList(file)) as Array<Partial<ValueList> | null>).map((list) => ({
    name: String(list?.name ?? ''),
    items: Array.isArray(list?.items) ? list.items : [],
  }));

async function save(lists: ValueList[], t_pin: string, progress: Progress): Promise<string> {
  for (const { name, items } of lists) {
    progress(`Saving list "${name}"...`);
    // The test for 0 lets an empty list send one request as well. With 6000 items the slices start
    // at 0, 2500 and 5000; the first has `append` '0', the others '1', so they must go in order.
    for (let from = 0; from === 0 || from < items.length; from += SLICE) {
      const slice = { items: items.slice(from, from + SLICE), append: from ? '1' : '0' };
      await callAdmin('mkb_list_import', { name, ...slice, t_pin, _quiet: true });
    }
  }
  return `Saved ${lists.length} lists.`;
}

export const ListImport = () => (
  <ImportCard
    title="1b. Value lists (dropdowns)"
    help={
      <>
        Lists the customer picks from (municipality names, electricity districts, insurance products ...).
        Choose <b>mobikwik-lists.json</b>. Uploading again replaces the same list.
      </>
    }
    accept=".json"
    read={read}
    show={(lists, file) => (
      <>
        <p className="wrap-anywhere font-semibold">
          {file}: {lists.length} lists
        </p>
        {lists.map(({ name, items }, at) => (
          <p key={at} className="text-soft">
            {name} ({items.length} values)
          </p>
        ))}
      </>
    )}
    action="Save these lists"
    worthSaving={(lists) => lists.length > 0}
    save={save}
  />
);
