/*
 * Turns data of unknown shape into rows with flattenJson for Facts, or shows a short line when
 * there are none.
 */
import { Facts } from './Facts.tsx';
import { flattenJson } from './json.ts';

export function JsonDetails({ data }: { data: unknown }) {
  const pairs = flattenJson(data);
  if (!pairs.length) return <p className="text-dense text-faint">No details available yet.</p>;
  return (
    <div className="text-dense">
      <Facts rows={pairs} />
    </div>
  );
}
