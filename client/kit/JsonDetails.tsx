import { flattenJson } from './json.ts';

export function JsonDetails({ data }: { data: unknown }) {
  const pairs = flattenJson(data);
  if (!pairs.length) return <p className="text-dense text-faint">No details available yet.</p>;
  return (
    <dl className="divide-y divide-line text-dense">
      {pairs.map(([label, value], at) => (
        <div key={at} className="flex items-baseline justify-between gap-5 py-2">
          <dt className="text-soft">{label}</dt>
          <dd className="wrap-anywhere min-w-0 text-right font-medium">{value}</dd>
        </div>
      ))}
    </dl>
  );
}
