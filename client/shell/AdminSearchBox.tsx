/*
 * Draws the search field in the header of the administration and turns its text into an address.
 * useSlash owns the ref of the input and listens on the whole document, so the key works wherever
 * the focus is, while the form's submit handler trims the text, asks mayLeave and navigates to the
 * search page with the query in `q`.
 */
import { Search } from 'lucide-react';
import { type FormEvent, useEffect, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { isTaken } from '../kit/useRowKeys.ts';
import { mayLeave } from '../kit/useUnsaved.ts';

/** "/" leads to the search from anywhere on the page. */
function useSlash() {
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      // With Ctrl or Meta held the key is left alone, and so it is when isTaken claims the event.
      if (event.key !== '/' || event.ctrlKey || event.metaKey || isTaken(event)) return;
      // Otherwise the slash itself would be typed into the field that is just being entered.
      event.preventDefault();
      // Selecting the old text lets the next typing replace it.
      field.current?.select();
    };
    document.addEventListener('keydown', press);
    // Needs the same function that was added, or the listener would outlive the box.
    return () => document.removeEventListener('keydown', press);
  }, []);
  return field;
}

/** Looks for a person or an order wherever it may be. */
export function AdminSearchBox() {
  const [text, setText] = useState('');
  const navigate = useNavigate();
  const field = useSlash();
  const { pathname } = useLocation();
  const search = (event: FormEvent) => {
    event.preventDefault();
    const wanted = text.trim();
    // The order counts: a blank text ends here without mayLeave being asked, and a refusal keeps
    // what was typed.
    if (!wanted || !mayLeave()) return;
    // Encoding keeps the text in one parameter: "A&B 1" becomes "A%26B%201", where a bare "&"
    // would start another one.
    navigate(`/admin/search?q=${encodeURIComponent(wanted)}`);
    setText('');
  };
  return (
    <search className="min-w-0 flex-1 side:max-w-[320px]">
      <form onSubmit={search} className="relative">
        <Search
          aria-hidden
          className="pointer-events-none absolute top-1/2 left-3.5 size-4.5 -translate-y-1/2 text-faint"
        />
        <input
          ref={field}
          type="search"
          enterKeyHint="search"
          aria-label="Search everything"
          placeholder={pathname === '/admin/search' ? 'Search again…' : 'Search user, mobile, order id…'}
          value={text}
          onChange={(event) => setText(event.target.value)}
          className="h-11 w-full rounded-field border border-edge peer bg-card pr-10 pl-10.5 text-dense"
        />
        <kbd
          aria-hidden
          className="pointer-events-none absolute top-1/2 right-3 hidden -translate-y-1/2 rounded-small bg-sunk px-2 py-0.5 font-sans text-faint text-xs peer-focus:hidden peer-not-placeholder-shown:hidden side:block"
        >
          /
        </kbd>
      </form>
    </search>
  );
}
