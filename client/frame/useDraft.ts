import { type SetStateAction, useRef, useState } from 'react';
import { useAuth } from './session.tsx';
import { parsed, tabStorage } from './storage.ts';

/**
 * A form that outlives a reload of the tab, for whoever typed it: a phone short of memory drops the page while he looks
 * for the customer's number in another app. `place` is one of what a sign-out forgets, and `unkept` names the numbers of
 * identity papers: they are typed again.
 */
export function useDraft<Form extends object>(
  place: string,
  empty: Form,
  unkept: (keyof Form & string)[] = [],
) {
  const user = useAuth().user?.username;
  const [form, setForm] = useState<Form>(() => {
    const kept = parsed(tabStorage.get(place)) as { user: string; form: Form } | null;
    return kept?.user === user ? { ...empty, ...kept?.form } : empty;
  });
  const newest = useRef(form);

  // At once: what was paid for must not come back, also when the form goes away in the same moment.
  function change(next: SetStateAction<Form>) {
    newest.current = typeof next === 'function' ? next(newest.current) : next;
    if (newest.current === empty) tabStorage.remove(place);
    else {
      const keep = (key: string, value: unknown) => ((unkept as string[]).includes(key) ? undefined : value);
      tabStorage.set(place, JSON.stringify({ user, form: newest.current }, keep));
    }
    setForm(newest.current);
  }
  return [form, change] as const;
}
