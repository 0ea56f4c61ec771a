import { type SetStateAction, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { useAuth } from './session.tsx';
import { parsed, tabStorage } from './storage.ts';

interface Options<Form> {
  /** Numbers of identity papers: they are typed again. */
  unkept?: (keyof Form & string)[];
  /** Also when the page is opened anew. What somebody has told about himself is not: then the next one stands there. */
  stays?: boolean;
}

/**
 * A form that outlives a reload of the tab, for whoever typed it: a phone short of memory drops the page while he looks
 * for the customer's number in another app. `place` is one of what a sign-out forgets.
 */
export function useDraft<Form extends object>(
  place: string,
  empty: Form,
  { unkept = [], stays = false }: Options<Form> = {},
) {
  const user = useAuth().user?.username;
  // The way back leads to the same visit.
  const { key: visit } = useLocation();
  const [form, setForm] = useState<Form>(() => {
    const kept = parsed(tabStorage.get(place)) as { user: string; visit: string; form: Form } | null;
    return kept?.user === user && (stays || kept?.visit === visit) ? { ...empty, ...kept?.form } : empty;
  });
  const newest = useRef(form);

  // At once: what was paid for must not come back, also when the form goes away in the same moment.
  function change(next: SetStateAction<Form>) {
    newest.current = typeof next === 'function' ? next(newest.current) : next;
    if (newest.current === empty) tabStorage.remove(place);
    else {
      const keep = (key: string, value: unknown) => ((unkept as string[]).includes(key) ? undefined : value);
      tabStorage.set(place, JSON.stringify({ user, visit, form: newest.current }, keep));
    }
    setForm(newest.current);
  }
  return [form, change] as const;
}
