import type { Description } from '../office/description.ts';
import { OfficeList } from '../office/OfficeList.tsx';

/** One of several lists on a page, under a heading that counts its rows. */
export function CountedList<Row>({ note, ...list }: Description<Row, never> & { note?: string }) {
  const count = list.rows?.length ?? 0;
  return (
    <section aria-label={list.label} className="grid grid-cols-1 gap-2">
      <header>
        <h2 className="font-semibold text-lg">
          {list.label} ({count})
        </h2>
        {note && count > 0 && <p className="text-dense text-soft">{note}</p>}
      </header>
      <OfficeList {...list} count={false} />
    </section>
  );
}
