import { Button } from './Button.tsx';

interface Props<Key extends string> {
  filter: Readonly<Record<Key, string>>;
  /** The filters that may hide what somebody looks for. */
  keys: readonly Key[];
  change: (changes: Partial<Record<Key, string>>) => void;
}

/** Under a search that found nothing: whoever came by a filtered view would think that there is no such thing. */
export function WithoutFilters<Key extends string>({ filter, keys, change }: Props<Key>) {
  const chosen = keys.filter((key) => filter[key]);
  if (chosen.length === 0) return null;
  const none = Object.fromEntries(chosen.map((key) => [key, ''])) as Partial<Record<Key, string>>;
  return (
    <Button kind="plain" className="mx-auto" onClick={() => change(none)}>
      Search without the filters
    </Button>
  );
}
