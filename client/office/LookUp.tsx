import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { mayOpen } from '../shell/adminNav.ts';

/** Leads to all that is known of an account or an order, whoever may search. */
export function LookUp({ text, children = text }: { text: string; children?: ReactNode }) {
  const { user } = useAuth();
  if (!user || !mayOpen(user, '/admin/search')) return children === text && text;
  return (
    <Link to={`/admin/search?q=${encodeURIComponent(text)}`} className="reach text-brand hover:underline">
      {children}
    </Link>
  );
}
