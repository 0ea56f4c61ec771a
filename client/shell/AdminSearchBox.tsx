import { Search } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';

/** Looks for a person or an order wherever it may be. */
export function AdminSearchBox() {
  const [text, setText] = useState('');
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const search = (event: FormEvent) => {
    event.preventDefault();
    const wanted = text.trim();
    if (wanted) navigate(`/admin/search?q=${encodeURIComponent(wanted)}`);
  };
  return (
    <search className="min-w-0 flex-1 side:max-w-[320px]">
      <form onSubmit={search} className="relative">
        <Search
          aria-hidden
          className="pointer-events-none absolute top-1/2 left-3.5 size-4.5 -translate-y-1/2 text-faint"
        />
        <input
          type="search"
          enterKeyHint="search"
          aria-label="Search everything"
          placeholder={pathname === '/admin/search' ? 'Search again…' : 'Search user, mobile, order id…'}
          value={text}
          onChange={(event) => setText(event.target.value)}
          className="h-11 w-full rounded-field border border-edge bg-card pr-3 pl-10.5 text-dense"
        />
      </form>
    </search>
  );
}
