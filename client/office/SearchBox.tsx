/*
 * Carries the typed search text into the list's filter in one of three ways. A key listed in
 * `local` is written on each keystroke, a `live` search follows after a pause in typing, and
 * otherwise the text waits for the form to be submitted.
 */
import { useEffect, useRef } from 'react';
import { Button } from '../kit/Button.tsx';
import { SearchField } from '../kit/SearchField.tsx';
import { useTyped } from '../kit/useTyped.ts';
import type { Search } from './controls.ts';
import type { Changes, List } from './useList.ts';

/**
 * In milliseconds, counted anew from each change of the text.
 */
const PAUSE = 350;

type Props<Key extends string> = Pick<List<unknown, Key>, 'filter' | 'change' | 'local'> & {
  reload: () => unknown;
  search: Search<Key>;
};

export function SearchBox<Key extends string>({ search, filter, change, reload, local }: Props<Key>) {
  const { key, placeholder, live, also } = search;
  const atOnce = local.includes(key);
  const follows = atOnce || live;
  // `also` goes along only with a text; emptying the search leaves those values alone.
  const find = (text: string) =>
    change({ ...(text && also), [key]: text } as Changes<Key>, { aside: follows });
  const [text, type] = useTyped(filter[key], () => find(''));

  // The timer calls through this ref, so it uses the `find` of the latest render, and a new
  // `change` does not restart the pause.
  const newest = useRef(find);
  newest.current = find;
  const waits = live && text !== filter[key];
  useEffect(() => {
    if (!waits) return;
    const timer = setTimeout(() => newest.current(text), PAUSE);
    return () => clearTimeout(timer);
  }, [waits, text]);

  return (
    <search className="min-w-0 flex-1 wide:min-w-80">
      <form
        className="flex gap-2"
        onSubmit={(event) => {
          event.preventDefault();
          // Submitting the same words again changes no filter, so it reloads instead; spaces at
          // the ends do not count.
          if (text.trim() === filter[key].trim()) reload();
          else find(text.trim());
        }}
      >
        <SearchField
          placeholder={placeholder}
          value={text}
          onChange={atOnce ? find : type}
          className="min-w-0 flex-1"
        />
        {!follows && (
          <Button type="submit" kind="plain" className="max-wide:hidden">
            Search
          </Button>
        )}
      </form>
    </search>
  );
}
